import type { BookingStep } from '../calendar.ts'

/** Ends the dialogue; whatever the customer has or has not booked stays so. */
export const leaves: BookingStep = async ({ texts }) => ({ next: 'end', says: texts.left })
