import type { BookingStep } from '../visit.ts'

/** Ends the dialogue and changes no appointment. */
export const leaves: BookingStep = async ({ texts }) => ({ next: 'end', says: texts.left })
