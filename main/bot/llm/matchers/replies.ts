const LEAST_CONFIDENCE = 0.8

const ifSure = (option: string | undefined, confidence: number): number | undefined =>
  option && confidence >= LEAST_CONFIDENCE && confidence <= 1 ? Number(option) : undefined

/** The option that a reply names where the model is sure of it: "2,0.95". */
export function readSureReply(reply: string): number | undefined {
  const [, option, confidence] = /^(\d+),([01](?:\.\d+)?)$/.exec(reply.trim()) ?? []
  return ifSure(option, Number(confidence))
}

/** Letters and signs that a wrongly decoded answer is sprinkled with. */
const DEBRIS = /[ÂÃÐÔØÝâãðôøý¬®©¤§¨´·¸¹º¯¿]/g

/** The same where the reply gives the confidence in decimals: "2,95". A lone 1 is full confidence, and so is 100. */
export function parseMatchReply(reply: string): number | undefined {
  const [, option, decimals = ''] = /^(\d+)[,. ](\d+)$/.exec(reply.replace(DEBRIS, '').trim()) ?? []
  return ifSure(option, ['1', '100'].includes(decimals) ? 1 : Number(`0.${decimals}`))
}
