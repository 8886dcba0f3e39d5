import { version } from '../package.json'
import classes from './TopBar.module.css'
import mark from './ui/pexaro.svg'

export function TopBar() {
  return (
    <header className={classes.bar}>
      <img className={classes.mark} src={mark} alt="" />
      <span className={classes.name}>Pexaro</span>
      <span className={classes.version}>v{version}</span>
    </header>
  )
}
