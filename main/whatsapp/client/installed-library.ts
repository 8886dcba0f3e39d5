export * from 'baileys'
export { default } from 'baileys'
export { downloadMediaMessage } from './download.ts'

// The encryption underneath the client prints its session records to the console, private keys included.
for (const level of ['info', 'warn'] as const) {
  const print = console[level]
  console[level] = (...values: unknown[]) => {
    if (!values.some(value => value?.constructor?.name === 'SessionEntry')) print(...values)
  }
}

// The client leaves some of its failures to nobody, such as a packet it cannot decrypt; Node.js would end the process.
process.on('unhandledRejection', error => console.error('❌ Falha na biblioteca do WhatsApp:', error))
