import { setInterfaceLanguage, useSetting } from '../dashboard/index.ts'
import { languageOf, languages } from '../i18n/index.ts'
import classes from './TopBar.module.css'

export function Languages() {
  const current = languageOf(useSetting('LANG'))
  return (
    <div className={classes.languages}>
      {languages.map(language => (
        <button
          key={language.code}
          type="button"
          aria-pressed={language === current}
          onClick={() => setInterfaceLanguage(language.code)}
        >
          <img src={language.flag} alt={language.name} />
        </button>
      ))}
    </div>
  )
}
