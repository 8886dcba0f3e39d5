import { ActionIcon, Text, TextInput, Title } from '@mantine/core'
import { IconFileText, IconSearch, IconX } from '@tabler/icons-react'
import { useState } from 'react'
import { useSettings } from '../../../dashboard/index.ts'
import { useTranslate } from '../../../i18n/index.ts'
import { Missing } from '../../../ui/Missing.tsx'
import { fileLists } from '../families.ts'
import { ListActions } from '../ListActions.tsx'
import lists from '../lists.module.css'
import { clearFileList, deleteFileList, removeEntry } from './actions.ts'
import { entriesOf, type FileEntry } from './entries.ts'
import classes from './files.module.css'
import { useMissingFiles } from './stored.ts'

/** The selected list's entries, each as the talk that it leads to. */
export function Files() {
  const translate = useTranslate()
  const list = useSettings(({ LISTA_DE_ARQUIVOS_COMPLETA: all, LISTA_SELECIONADA_ARQUIVOS: selected }) =>
    all.find(({ nome }) => nome === selected),
  )
  const [search, setSearch] = useState('')
  const entries = list ? entriesOf(list) : []
  const isMissing = useMissingFiles(entries)
  const found = entries.filter(entry => holds(entry, search.toLowerCase()))
  const nothingFound = search ? 'listadearquivosT.nenhumResultado' : 'lists.noFiles'
  return (
    <section className={lists.panel}>
      <Title order={2} size="h4" className={lists.heading}>
        {list?.nome || translate('listadearquivosT.listaDeArquivos')} <span>{entries.length}</span>
      </Title>
      <TextInput
        type="search"
        aria-label={translate('listadearquivosT.buscar')}
        placeholder={translate('listadearquivosT.buscar')}
        leftSection={<IconSearch size={16} />}
        value={search}
        onChange={event => setSearch(event.target.value)}
      />
      {found.length === 0 ? (
        <Text className={lists.nothing}>{translate(list ? nothingFound : 'lists.noneSelected')}</Text>
      ) : (
        <ul className={classes.entries}>
          {found.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a file may be in the list twice
            <Entry key={index} entry={entry} isMissing={isMissing(entry)} />
          ))}
        </ul>
      )}
      <ListActions family={fileLists} isEmpty={entries.length === 0} clear={clearFileList} remove={deleteFileList} />
    </section>
  )
}

const holds = ({ file, prompt }: FileEntry, search: string): boolean =>
  `${file}\n${prompt}`.toLowerCase().includes(search)

function Entry({ entry, isMissing }: { entry: FileEntry; isMissing: boolean }) {
  const { file, prompt, message } = entry
  const translate = useTranslate()
  return (
    <li>
      <div className={classes.exchange}>
        <div className={classes.customer}>
          <span>{translate('lists.customerAsks')}</span>
          <p>{prompt || translate('lists.noPrompt')}</p>
        </div>
        <div className={classes.assistant}>
          <span>{translate('lists.assistantSends')}</span>
          {message.trim() && <p>{message}</p>}
          <p className={classes.file}>
            <IconFileText size={20} aria-hidden />
            {file}
          </p>
          {isMissing && <Missing>{translate('files.missing')}</Missing>}
        </div>
      </div>
      <ActionIcon
        variant="subtle"
        color="gray"
        aria-label={`${translate('listadearquivosT.remover')} ${file}`}
        onClick={() => removeEntry(entry)}
      >
        <IconX size={16} />
      </ActionIcon>
    </li>
  )
}
