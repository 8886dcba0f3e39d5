/** What belongs to one chat of one instance: the same customer may write to several instances. */
export class ChatMap<T> {
  readonly #instances = new Map<string, Map<string, T>>()

  get(instanceId: string, chatId: string): T | undefined {
    return this.#instances.get(instanceId)?.get(chatId)
  }

  set(instanceId: string, chatId: string, value: T): void {
    const chats = this.#instances.get(instanceId)
    if (chats) chats.set(chatId, value)
    else this.#instances.set(instanceId, new Map([[chatId, value]]))
  }

  delete(instanceId: string, chatId: string): void {
    this.#instances.get(instanceId)?.delete(chatId)
  }

  deleteInstance(instanceId: string): void {
    this.#instances.delete(instanceId)
  }
}
