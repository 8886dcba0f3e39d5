export { booking } from './booking.ts'
export { startBookings } from './resumption.ts'
