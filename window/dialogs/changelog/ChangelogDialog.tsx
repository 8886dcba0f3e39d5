import { Text, Title } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './ChangelogDialog.module.css'
import { releases } from './releases.ts'

export function ChangelogDialog() {
  const translate = useTranslate()
  return (
    <Dialog name="changelog" title={`📝 ${translate('updatesDialog.informativos')}`}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keys could not scroll */}
      <div className={classes.releases} tabIndex={0} data-autofocus>
        {releases.map(({ version, changes }) => (
          <section key={version} className={classes.release}>
            <Title order={3} size="h4">
              📦 {translate('updatesDialog.versao')} {version}
            </Title>
            <ul>
              {changes.map(({ icon, title, content }) => (
                <li key={title}>
                  <span aria-hidden>{icon}</span>
                  <div>
                    <strong>{translate(title)}</strong>
                    <Text size="sm" c="dark.1">
                      {translate(content)}
                    </Text>
                  </div>
                </li>
              ))}
            </ul>
          </section>
        ))}
      </div>
    </Dialog>
  )
}
