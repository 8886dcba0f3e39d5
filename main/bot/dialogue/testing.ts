import type { World } from '../../../simulator/index.ts'
import type { Phone } from '../../../simulator/whatsapp/index.ts'

/** Asks a customer something in a dialogue that "sair" ends. */
export async function asksInDialogue({ passes }: Pick<World, 'passes'>, { number }: Phone, question: string) {
  const { dialogue } = await import('./index.ts')
  const { chat } = await import('../sending/index.ts')
  const orders = dialogue<{ etapa: 'sabor' }>({
    steps: {
      sabor: { form: 'só o sabor, se a mensagem o diz', takes: async () => ({ next: 'end', says: 'Anotado!' }) },
    },
    farewell: () => 'Fica para outra hora.',
    failed: () => 'Não consegui anotar.',
    leaveWord: 'sair',
  })
  const to = chat('default', `${number}@s.whatsapp.net`)
  const asked = orders.begins(to, { next: { etapa: 'sabor' }, says: question })
  await passes('10s')
  await asked
}
