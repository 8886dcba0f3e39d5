export { booking, bookingAnew } from './booking.ts'
export { startPruning } from './records.ts'
