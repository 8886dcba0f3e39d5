import { Text, Title } from '@mantine/core'
import { use } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import { service, TokenField } from '../../ui/feeds/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { Example } from './Example.tsx'
import { answerExample, answerRemarks } from './examples.ts'
import classes from './flows.module.css'

/** How the system behind a flow answers customers. */
export function ServiceAccess() {
  const translate = useTranslate()
  const address = use(service)
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        Token para API de Entrada
      </Title>
      {address ? (
        <>
          <TokenField
            feed="messages"
            label="Token"
            texts={{
              checking: 'Verificando token...',
              invitation: 'Gere um token para receber mensagens via API',
              create: translate('tavrelNotifications.gerarToken'),
              copy: translate('flows.copy'),
            }}
          />
          <Text className={classes.address}>
            URL da API: <b>{address}/sendWebhook</b>
          </Text>
          <Example
            title="Parâmetros de Entrada (POST)"
            body={answerExample}
            remark={
              <ul>
                {Object.entries(answerRemarks).map(([key, remark]) => (
                  <li key={key}>
                    <b>{key}:</b> {remark}
                  </li>
                ))}
              </ul>
            }
          />
        </>
      ) : (
        <Missing>{translate('feeds.noService')}</Missing>
      )}
      <div>
        <Title order={3} size="h5">
          {translate('tavrelNotifications.informacoesImportantes')}
        </Title>
        <ul className={classes.notes}>
          <li>O webhook de saída enviará todas as mensagens recebidas pelo WhatsApp</li>
          <li>Use a API de entrada para enviar mensagens programaticamente</li>
          <li>Mensagens com desativarFluxo=true não passarão pelo fluxo</li>
          <li>O token é único por instância e deve ser mantido em segurança</li>
        </ul>
      </div>
    </section>
  )
}
