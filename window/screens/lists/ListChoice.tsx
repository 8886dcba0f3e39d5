import { ActionIcon, TextInput } from '@mantine/core'
import { IconPlus } from '@tabler/icons-react'
import { type FormEvent, useState } from 'react'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice } from '../../ui/fields/index.ts'
import { addList, selectList } from './editing.ts'
import type { ListFamily } from './families.ts'
import classes from './lists.module.css'

/** Chooses the list that counts, or begins a new one. */
export function ListChoice({ family }: { family: ListFamily }) {
  const translate = useTranslate()
  const lists = useSetting(family.lists)
  const selected = useSetting(family.selected)
  const [added, setAdded] = useState('')
  const names = [...new Set(lists.map(({ nome }) => nome))]
  return (
    <>
      <div className={classes.columns}>
        <Choice
          label={translate(family.choose)}
          value={selected}
          options={names.map(name => ({ value: name, label: name }))}
          onChoose={name => selectList(family, name)}
        />
        <NewList family={family} onAdded={setAdded} />
      </div>
      <div className={classes.added} role="status">
        {added !== selected && names.includes(added) && translate('lists.added', { name: added })}
      </div>
    </>
  )
}

function NewList({ family, onAdded }: { family: ListFamily; onAdded: (name: string) => void }) {
  const translate = useTranslate()
  const [name, setName] = useState('')
  const label = translate(`${family.texts}.criarNovaLista`)
  function add(event: FormEvent) {
    event.preventDefault()
    if (!addList(family, name)) return
    setName('')
    onAdded(name)
  }
  return (
    <form className={classes.entry} onSubmit={add}>
      <TextInput
        label={
          <>
            <span className={classes.or}>{translate(`${family.texts}.ou`)}</span> {label}
          </>
        }
        placeholder={translate('listaExclusaoT.nomeNovaLista')}
        value={name}
        onChange={event => setName(event.target.value)}
      />
      <ActionIcon type="submit" size={36} variant="default" aria-label={label}>
        <IconPlus size={18} />
      </ActionIcon>
    </form>
  )
}
