import { ActionIcon, Menu } from '@mantine/core'
import { useFileDialog } from '@mantine/hooks'
import {
  IconAddressBook,
  IconFile,
  IconListCheck,
  IconPaperclip,
  IconShoppingCart,
  IconTag,
  type TablerIcon,
} from '@tabler/icons-react'

interface Props {
  writer: 'customer' | 'owner'
  onFile: (file: File) => void
  onSend: (content: object) => void
}

const cake = { name: 'Bolo de cenoura', price: 45 }
const cart = [
  { ...cake, quantity: 2 },
  { name: 'Café', price: 5, quantity: 1 },
]

/** What a phone sends beside texts and files. */
const samples: { label: string; Icon: TablerIcon; content: object; writer?: Props['writer'] }[] = [
  { label: 'Carrinho', Icon: IconShoppingCart, content: { order: cart }, writer: 'customer' },
  { label: 'Produto do catálogo', Icon: IconTag, content: { product: cake }, writer: 'owner' },
  { label: 'Contato', Icon: IconAddressBook, content: { contact: { name: 'Davi', number: '5511955554444' } } },
  { label: 'Enquete', Icon: IconListCheck, content: { poll: { name: 'Qual bolo?', values: ['Cenoura', 'Fubá'] } } },
]

export function Attach({ writer, onFile, onSend }: Props) {
  const files = useFileDialog({ multiple: false, resetOnOpen: true, onChange: list => list?.[0] && onFile(list[0]) })
  return (
    <Menu position="top-start">
      <Menu.Target>
        <ActionIcon variant="subtle" color="gray" size="lg" aria-label="Anexar">
          <IconPaperclip size={20} />
        </ActionIcon>
      </Menu.Target>
      <Menu.Dropdown>
        <Menu.Item leftSection={<IconFile size={16} />} onClick={files.open}>
          Arquivo
        </Menu.Item>
        {samples
          .filter(sample => !sample.writer || sample.writer === writer)
          .map(({ label, Icon, content }) => (
            <Menu.Item key={label} leftSection={<Icon size={16} />} onClick={() => onSend(content)}>
              {label}
            </Menu.Item>
          ))}
      </Menu.Dropdown>
    </Menu>
  )
}
