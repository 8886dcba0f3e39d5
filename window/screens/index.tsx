import {
  IconBellRinging,
  IconCalendar,
  IconDiamond,
  IconFiles,
  IconHome,
  IconMessageForward,
  type IconProps,
  IconReceipt,
  IconSchool,
  IconShoppingBag,
  IconSpeakerphone,
  IconStar,
  IconUserOff,
  IconWebhook,
} from '@tabler/icons-react'
import { type ComponentType, lazy } from 'react'
import type { ScreenId } from '../dashboard/index.ts'
import type { TextKey } from '../i18n/index.ts'
import Home from './home/Home.tsx'

interface ScreenEntry {
  id: ScreenId
  label: TextKey
  /** The picture of its menu entry; a screen without one is reached from another screen. */
  Icon?: ComponentType<IconProps>
  Screen: ComponentType
}

/** The screens, in the order of the menu. The first one comes with the page, the others load when that is there. */
export const screens: ScreenEntry[] = [
  { id: 'inicio', label: 'app.inicio', Icon: IconHome, Screen: Home },
  {
    id: 'lista-arquivos',
    label: 'app.listadearquivos',
    Icon: IconFiles,
    Screen: lazy(() => import('./lists/files/FileLists.tsx')),
  },
  {
    id: 'lista-exclusao',
    label: 'app.listadeexclusao',
    Icon: IconUserOff,
    Screen: lazy(() => import('./lists/numbers/ExclusionLists.tsx')),
  },
  {
    id: 'lista-vip',
    label: 'app.listavip',
    Icon: IconDiamond,
    Screen: lazy(() => import('./lists/numbers/VipLists.tsx')),
  },
  {
    id: 'agendamento',
    label: 'app.agendamento',
    Icon: IconCalendar,
    Screen: lazy(() => import('./booking/Booking.tsx')),
  },
  {
    id: 'notificacoes-tavrel',
    label: 'tavrelNotifications.titulo',
    Screen: lazy(() => import('./feeds/Reminders.tsx')),
  },
  {
    id: 'followup',
    label: 'app.followup',
    Icon: IconMessageForward,
    Screen: lazy(() => import('./followup/FollowUp.tsx')),
  },
  { id: 'followup-2', label: 'gestaoFollowUpT.gestaoClientesFunil', Screen: lazy(() => import('./funnel/Funnel.tsx')) },
  {
    id: 'disparo-inteligente',
    label: 'campaigns.title',
    Icon: IconSpeakerphone,
    Screen: lazy(() => import('./campaigns/Campaigns.tsx')),
  },
  {
    id: 'resumo-conversa',
    label: 'app.resumoconversa',
    Icon: IconBellRinging,
    Screen: lazy(() => import('./notices/Notices.tsx')),
  },
  {
    id: 'configuracoes-asaas',
    label: 'app.asaas',
    Icon: IconReceipt,
    Screen: lazy(() => import('./asaas/Asaas.tsx')),
  },
  {
    id: 'treinamento-ia',
    label: 'app.treinamentoia',
    Icon: IconSchool,
    Screen: lazy(() => import('./training/Training.tsx')),
  },
  {
    id: 'notificacoes-morvane',
    label: 'feeds.title',
    Icon: IconShoppingBag,
    Screen: lazy(() => import('./feeds/Orders.tsx')),
  },
  {
    id: 'analytics-insights',
    label: 'analyticsInsights.titulo',
    Icon: IconStar,
    Screen: lazy(() => import('./ratings/Ratings.tsx')),
  },
  { id: 'fluxo', label: 'flows.title', Icon: IconWebhook, Screen: lazy(() => import('./flows/Flows.tsx')) },
]
