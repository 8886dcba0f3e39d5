export { isWord, yesOrNoIn } from './plain-words.ts'
