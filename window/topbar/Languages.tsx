import { setInterfaceLanguage, useDashboard, useSetting } from '../dashboard/index.ts'
import { languageOf, languages } from '../i18n/index.ts'
import classes from './TopBar.module.css'

export function Languages() {
  const current = languageOf(useSetting('LANG'))
  // The language is a setting of the account: there is nothing to change until its settings are there.
  const isReady = useDashboard(state => state.drafts.has(state.selectedInstance))
  return (
    <div className={classes.languages}>
      {languages.map(language => (
        <button
          key={language.code}
          type="button"
          disabled={!isReady}
          aria-pressed={language === current}
          onClick={() => setInterfaceLanguage(language.code)}
        >
          <img src={language.flag} alt={language.name} />
        </button>
      ))}
    </div>
  )
}
