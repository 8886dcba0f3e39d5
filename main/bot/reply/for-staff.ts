/** Ends an answer of which the staff have to hear. Models say so in more words than anybody can list. */
export const FOR_STAFF = '[EQUIPE]'

/** Parts an answer from its mark, which the customer does not read. */
export function withoutMark(text: string): { answer: string; isForStaff: boolean } {
  const parts = text.split(/(?<![\s*_])[\s*_]*\[EQUIPE\][\s*_.]*/i)
  return { answer: parts.filter(Boolean).join('\n'), isForStaff: parts.length > 1 }
}
