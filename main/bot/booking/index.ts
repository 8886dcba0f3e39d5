export { booking } from './booking.ts'
export { hasAppointment } from './expected.ts'
export { startBookings } from './resumption.ts'
