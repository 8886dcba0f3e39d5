import { randomInt } from 'node:crypto'
import type { Account } from './accounts.ts'
import { type Caller, createCaller } from './instances.ts'
import { createLibrary } from './library.ts'
import { openExchange } from './lines.ts'
import { asPhone, type Surroundings } from './phones.ts'
import { createServer } from './server.ts'
import type { Network, Phone } from './types.ts'

/** `rests` resolves when the application has done with what just reached it; phones wait for that. */
export function createNetwork({ rests }: { rests(): Promise<void> }): Network {
  const limits = { strangersPerDay: Infinity, messagesPerSecond: Infinity, lookUpsPerMinute: Infinity }
  const server = createServer(limits)
  const phones = new Map<string, Account & Phone>()
  const instances = new Map<string, Caller>()

  const exchange = openExchange(server.answer, (_, decide) => decide(!server.statusInstead, server.statusInstead))
  const library = exchange.then(({ addressFor }) =>
    createLibrary({
      server,
      addressFor,
      opens(id, socket) {
        const caller = instances.get(id) ?? createCaller(id, { server, rests, phone })
        instances.set(id, caller)
        caller.opens(socket)
      },
    }),
  )

  const around: Surroundings = {
    server,
    rests,
    shop() {
      const device = instances.get('default')?.device
      if (!device) throw new Error('The instance "default" is not paired: say to whom, with `to(…)`')
      return device.account
    },
    unlinks(account, instanceId) {
      const device = instances.get(instanceId)?.device
      if (device?.account !== account) throw new Error(`${instanceId} is not linked to ${account.number}`)
      server.gate.close(device, 401)
    },
  }

  function phone(number: string, name?: string): Phone {
    const found = phones.get(number) ?? asPhone(server.directory.account(number), around)
    phones.set(number, found)
    if (name) found.name = name
    return found
  }

  return {
    loadProtocol: () => library,
    phone,
    group(subject, ...members) {
      const id = `12036${randomInt(10 ** 13, 10 ** 14)}@g.us`
      server.conversations.openGroup(
        id,
        members.map(({ number }) => server.directory.account(number)),
      )
      return { id, subject, members }
    },
    instances,
    limits,
    async together(work) {
      for (const line of server.lines.values()) line.gathers(true)
      await work()
      for (const line of server.lines.values()) line.gathers(false)
      await rests()
    },
    async goesDown() {
      server.isReachable = false
      await Promise.all([...instances.values()].map(instance => instance.goesDead()))
    },
    comesBack() {
      server.isReachable = true
    },
    answersInstead(status) {
      server.statusInstead = status
    },
    releasesVersion: server.gate.releaseVersion,
    computerIsAhead: server.computerIsAhead,
    computerIsSlow(milliseconds) {
      server.decipheringMs = milliseconds
    },
    forgetsFiles: server.media.expire,
    close: () => void exchange.then(({ close }) => close()),
  }
}
