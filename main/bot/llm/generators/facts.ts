/** Links, numbers such as "1.250,00", "25/12" or "14:30", and gaps that a model leaves open, such as "[nome]". */
const FACT = /(?:https?:\/\/|www\.)\S{0,300}[^\s.,;:!?)*_~"]|\d+(?:[.,:/]\d+)*|[[{][^\]}]{1,60}[\]}]/gi

const factsIn = (text: string): string => [...new Set(text.match(FACT))].sort().join('\n')

/** Whether a text that a model has varied holds the links and numbers of the owner's, and no others. */
export const keepsFacts = (base: string, varied: string): boolean => factsIn(base) === factsIn(varied)
