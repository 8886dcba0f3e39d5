export { FileField } from './FileField.tsx'
export { type PickedFile, pickFile } from './pick.ts'
