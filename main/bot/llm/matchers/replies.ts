/** What a matcher found: the position of an option (-1: none) and how sure the model is of it. */
export interface MatchResult {
  semanticallyMatchedIndex: number
  /** From 0 to 1. */
  confidenceScore: number
}

export const noMatch: Readonly<MatchResult> = Object.freeze({ semanticallyMatchedIndex: -1, confidenceScore: 0 })

const isOption = (index: number, optionCount: number) => index >= -1 && index < optionCount

const LEAST_CONFIDENCE = 0.8

/** Reads "2,0.95": the option and the confidence as a number. A doubtful answer counts as none. */
export function readSureReply(reply: string, optionCount: number): MatchResult {
  const [, index, confidence] = /^(-?\d+),([01](?:\.\d+)?)$/.exec(reply.trim()) ?? []
  if (!index) {
    console.warn('❌ A resposta não está no formato esperado:', reply)
    return noMatch
  }
  const result = { semanticallyMatchedIndex: Number(index) || 0, confidenceScore: Number(confidence) }
  if (!isOption(result.semanticallyMatchedIndex, optionCount) || result.confidenceScore > 1) {
    console.warn('❌ Valores inválidos recebidos:', result)
    return noMatch
  }
  if (result.confidenceScore < LEAST_CONFIDENCE) {
    console.warn(`A confiança é baixa (${result.confidenceScore}), a correspondência foi ignorada`)
    return noMatch
  }
  console.log('🎯 Resultado final:', result)
  return result
}

/** Letters and signs that a wrongly decoded answer is sprinkled with. */
const DEBRIS = /[ÂÃÐÔØÝâãðôøý¬®©¤§¨´·¸¹º¯¿]/g

/** Reads "2,95": the option and the decimals of the confidence, where a lone 1 is full confidence. */
export function parseMatchReply(reply: string, optionCount: number): MatchResult {
  const cleaned = reply.replace(DEBRIS, '').trim()
  const [, index, decimals] = /^(-?\d+)[,. ](\d+)$/.exec(cleaned) ?? []
  if (!index) {
    console.warn('❌ Formato inválido:', cleaned)
    return noMatch
  }
  const semanticallyMatchedIndex = Number(index) || 0
  if (!isOption(semanticallyMatchedIndex, optionCount)) return noMatch
  const confidence = decimals === '1' ? 1 : Number(`0.${decimals}`)
  console.log(`Índice: ${semanticallyMatchedIndex} | Confiança: ${confidence}`)
  return { semanticallyMatchedIndex, confidenceScore: Number(confidence.toFixed(2)) }
}
