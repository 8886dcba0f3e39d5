export { VoiceStyleChoice } from './VoiceStyleChoice.tsx'
