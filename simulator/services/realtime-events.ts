import * as v from 'valibot'

const voices = 'alloy ash ballad cedar coral echo marin sage shimmer verse'.split(' ')

const { optional, strictObject } = v
const shared = {
  instructions: optional(v.string()),
  output_modalities: optional(
    v.pipe(v.array(v.picklist(['text', 'audio'])), v.length(1, 'Text and audio cannot be requested at the same time.')),
  ),
  max_output_tokens: optional(v.union([v.literal('inf'), v.pipe(v.number(), v.minValue(1), v.maxValue(4096))])),
  reasoning: optional(strictObject({ effort: v.picklist(['minimal', 'low', 'medium', 'high', 'xhigh']) })),
}
const output = {
  voice: optional(v.picklist(voices)),
  format: optional(
    v.variant('type', [
      strictObject({ type: v.literal('audio/pcm'), rate: v.literal(24_000) }),
      strictObject({ type: v.picklist(['audio/pcmu', 'audio/pcma']) }),
    ]),
  ),
}
const speed = optional(v.pipe(v.number(), v.minValue(0.25), v.maxValue(1.5)))
const session = strictObject({
  type: v.literal('realtime'),
  ...shared,
  audio: optional(strictObject({ output: strictObject({ ...output, speed }) })),
})
const message = strictObject({
  type: v.literal('message'),
  role: v.literal('user'),
  content: v.array(strictObject({ type: v.literal('input_text'), text: v.string() })),
})
const response = strictObject({
  ...shared,
  conversation: optional(v.picklist(['auto', 'none'])),
  input: v.array(message),
  audio: optional(strictObject({ output: strictObject(output) })),
})
const event_id = optional(v.string())
/** What a client may say to the realtime service. */
export const clientEvent = v.variant('type', [
  strictObject({ type: v.literal('session.update'), event_id, session }),
  strictObject({ type: v.literal('response.create'), event_id, response }),
])

export type Session = v.InferOutput<typeof session>
export type Order = Omit<Session, 'type' | 'audio'> & v.InferOutput<typeof response>
