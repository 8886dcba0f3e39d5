/** Stands behind what the staff have to hear of. Models say so in more words than anybody can list. */
export const FOR_STAFF = '[EQUIPE]'

/** Models like to translate it, and to make it bold. */
const mark = /(?<!\s)\s*([*_]{0,3})\[(EQUIPE|EQUIPO|TEAM|STAFF)\]\1[\s.]*/gi

/** What a customer reads. */
export interface Said {
  answer: string
  isForStaff: boolean
}

/** Parts an answer from its mark, which the customer does not read. */
export function withoutMark(text: string): Said {
  const answer = text.replace(mark, '\n')
  return { answer: answer.trim(), isForStaff: answer !== text }
}
