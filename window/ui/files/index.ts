export { FileField } from './FileField.tsx'
export { fileNameIn, type PickedFile } from './pick.ts'
