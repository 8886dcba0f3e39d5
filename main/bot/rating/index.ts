export { rating, silentGrade } from './stages.ts'
