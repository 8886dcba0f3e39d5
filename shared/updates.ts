import * as v from 'valibot'

export const updateMessages = {
  /** The answer to 'update-installed' of a page in which nothing would get lost. */
  'restart-now': v.tuple([]),
}

export interface UpdateNotices {
  /** A new version waits for the application to restart; comes again until it does. */
  'update-installed': []
}
