import { setInterfaceLanguage, useSetting } from '../dashboard/index.ts'
import { languages } from '../i18n/index.ts'
import classes from './TopBar.module.css'

export function Languages() {
  const current = useSetting('LANG')
  return (
    <div className={classes.languages}>
      {languages.map(({ code, name, flag }) => (
        <button key={code} type="button" aria-pressed={code === current} onClick={() => setInterfaceLanguage(code)}>
          <img src={flag} alt={name} />
        </button>
      ))}
    </div>
  )
}
