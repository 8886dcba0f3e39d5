export { FileField } from './FileField.tsx'
export type { PickedFile } from './pick.ts'
