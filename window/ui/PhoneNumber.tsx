import classes from './PhoneNumber.module.css'

/** Country, area, and the number in two parts. */
const brazilian = /^(\+?55)(\d{2})(\d{4,5})(\d{4})$/

/** A Brazilian number in groups that the eye can follow; copied, it is the number as it is stored. */
export function PhoneNumber({ number }: { number: string }) {
  const groups = brazilian.exec(number)?.slice(1) ?? [number]
  return (
    <span className={classes.phone}>
      {groups.map((group, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a group is known by its place
        <span key={index}>{group}</span>
      ))}
    </span>
  )
}
