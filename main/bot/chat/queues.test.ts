import { expect, onTestFinished, test, vi } from 'vitest'
import { delay } from '../../timing.ts'
import { createQueues } from './queues.ts'

const chat = (chatId: string) => ({ instanceId: 'default', chatId })

test('a chat keeps its order, waits for no other chat, and not for ever for a large file', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const inOrder = createQueues(100)
  const done: string[] = []
  const work = (name: string, milliseconds: number) => async () => {
    await delay(milliseconds)
    done.push(name)
  }
  void inOrder(chat('ana'), work('voice note', 50))
  void inOrder(chat('ana'), work('text', 0))
  void inOrder(chat('bia'), work('other chat', 20))
  void inOrder(chat('caio'), work('film', 300))
  void inOrder(chat('caio'), work('question', 0))
  await vi.advanceTimersByTimeAsync(300)
  expect(done).toEqual(['other chat', 'voice note', 'text', 'question', 'film'])
})

test('a message that fails holds up nobody', async () => {
  const inOrder = createQueues()
  const broken = inOrder(chat('ana'), async () => {
    throw new Error('unreadable')
  })
  const next = inOrder(chat('ana'), async () => {})
  await expect(broken).rejects.toThrow('unreadable')
  await expect(next).resolves.toBeUndefined()
})
