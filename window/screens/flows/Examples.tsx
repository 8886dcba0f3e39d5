import { Text, Title } from '@mantine/core'
import { Example } from './Example.tsx'
import { examples } from './examples.ts'
import classes from './flows.module.css'

export function Examples() {
  return (
    <section className={classes.panel}>
      <div>
        <Title order={2} size="h4">
          Tipos de Webhooks Disponíveis
        </Title>
        <Text size="sm">Estruturas JSON enviadas para sua URL de webhook conforme o tipo de evento</Text>
      </div>
      <div>
        {examples.map(example => (
          <Example key={example.title} {...example} />
        ))}
      </div>
      <div>
        <Title order={3} size="h5">
          Notas Importantes:
        </Title>
        <ul className={classes.notes}>
          <li>
            Todos os webhooks incluem <b>instanceId</b> e <b>timestamp</b>
          </li>
          <li>
            O campo <b>tipoNotificacao</b> identifica o tipo de evento
          </li>
          <li>Webhooks são enviados via POST com Content-Type: application/json</li>
          <li>Timeout de 10 segundos para resposta do servidor</li>
        </ul>
      </div>
    </section>
  )
}
