import { Button } from '@mantine/core'
import { useHotkeys } from '@mantine/hooks'
import { IconArchive, IconDeviceFloppy, IconLogs, IconRefresh } from '@tabler/icons-react'
import { version } from '../../package.json'
import { isUnsaved, openDialog, saveSettingsDraft, useDashboard } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'
import mark from '../ui/pexaro.svg'
import { Account } from './Account.tsx'
import { Languages } from './Languages.tsx'
import { Menu } from './Menu.tsx'
import { resetChats } from './reset.ts'
import classes from './TopBar.module.css'

export function TopBar() {
  const translate = useTranslate()
  const actions = [
    {
      label: translate('logsDialog.titulo'),
      title: translate('topBar.showLogs'),
      Icon: IconLogs,
      act: () => openDialog('logs'),
    },
    {
      label: translate('topBar.backup'),
      title: translate('topBar.openBackup'),
      Icon: IconArchive,
      act: () => openDialog('backup'),
    },
    {
      label: translate('topBar.reset'),
      title: translate('footer.recarregarInstancias'),
      Icon: IconRefresh,
      act: resetChats,
    },
  ]
  return (
    <header className={classes.bar}>
      <img className={classes.mark} src={mark} alt="Pexaro" />
      <Menu />
      <Account />
      <div className={classes.actions}>
        <Languages />
        {actions.map(({ label, title, Icon, act }) => (
          <Button
            key={label}
            classNames={{ root: classes.action, label: classes.label }}
            variant="subtle"
            color="gray"
            title={title}
            onClick={act}
          >
            <Icon size={18} aria-hidden />
            <span>{label}</span>
          </Button>
        ))}
        <SaveButton />
        <Button className={classes.version} variant="subtle" color="gray" onClick={() => openDialog('changelog')}>
          v{version}
        </Button>
      </div>
    </header>
  )
}

function SaveButton() {
  const translate = useTranslate()
  const unsaved = useDashboard(isUnsaved)
  // Also in fields: the browser would save the page as a file, and the owner believe that his settings count.
  useHotkeys([['mod+S', saveSettingsDraft]], [])
  return (
    <Button classNames={{ root: classes.save, label: classes.label }} disabled={!unsaved} onClick={saveSettingsDraft}>
      <IconDeviceFloppy size={18} aria-hidden />
      <span>{translate('footer.salvarConfiguracoes')}</span>
    </Button>
  )
}
