/** The present day by the computer's clock, as date fields write it: "2027-01-31". So does Sweden. */
export const today = (): string => new Date().toLocaleDateString('sv')
