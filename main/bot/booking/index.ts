export { booking } from './booking.ts'
export { startPruning } from './records.ts'
