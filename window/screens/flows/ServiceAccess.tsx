import { Text } from '@mantine/core'
import { use } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import { service, TokenField } from '../../ui/feeds/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { Example } from './Example.tsx'
import { answerExample, answerKeys } from './examples.ts'
import classes from './flows.module.css'
import { Notes } from './Notes.tsx'
import { Reference } from './Reference.tsx'

const notes = ['flows.everyMessage', 'flows.ownMessages', 'flows.lastMessage', 'flows.keepToken'] as const

/** How the system behind a flow answers customers. */
export function ServiceAccess() {
  const translate = useTranslate()
  const address = use(service)
  return (
    <Reference title="flows.access" isOpen={!address}>
      {address ? (
        <>
          <TokenField
            feed="messages"
            label="Token"
            texts={{
              checking: translate('flows.checkingToken'),
              invitation: translate('flows.noToken'),
              create: translate('tavrelNotifications.gerarToken'),
              copy: translate('flows.copy'),
            }}
          />
          <Text className={classes.address}>
            {translate('flows.accessAddress')} <b>{address}/sendWebhook</b>
          </Text>
          <Example
            title={translate('flows.parameters')}
            body={answerExample}
            remark={
              <ul>
                {answerKeys.map(key => (
                  <li key={key}>
                    <b>{key}:</b> {translate(`flows.${key}`, { example: answerExample.phone })}
                  </li>
                ))}
              </ul>
            }
          />
        </>
      ) : (
        <Missing>{translate('feeds.noService')}</Missing>
      )}
      <Notes title="tavrelNotifications.informacoesImportantes" notes={notes} />
    </Reference>
  )
}
