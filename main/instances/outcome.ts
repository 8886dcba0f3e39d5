/** Ends a request with words for the owner; nothing went wrong that the log should know of. */
export class Refusal extends Error {}

/** What came of a request, as the window reads it. */
export async function outcomeOf<T extends object>(
  work: Promise<T>,
  failure: string,
): Promise<({ success: true } & T) | { success: false; error: string }> {
  try {
    return { success: true, ...(await work) }
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(`${failure}:`, error)
    return { success: false, error: error instanceof Error ? error.message : String(error) }
  }
}
