/** A file from outside that is larger than it may be. */
export class FileTooLarge extends Error {
  constructor() {
    super('O arquivo recebido é grande demais')
  }
}
