/** The page of the Google accounts, in the languages of the window. */
export interface PageTexts {
  /** As browsers call the language. */
  language: string
  title: string
  purpose: string
  none: string
  link: string
  hint: string
  remove: string
  linked: string
  removed: string
  noCalendar: string
  refused: string
  failed: string
  ended: string
}

const portuguese: PageTexts = {
  language: 'pt-BR',
  title: 'Contas Google',
  purpose: 'O assistente marca os agendamentos na agenda de uma destas contas. Qual delas, você escolhe no Pexaro.',
  none: 'Nenhuma conta vinculada ainda.',
  link: 'Vincular uma conta Google',
  hint: 'O Google vai perguntar se o Pexaro pode ver e alterar sua agenda. Marque essa caixa.',
  remove: 'Remover',
  linked: 'Conta vinculada. Você já pode voltar ao Pexaro.',
  removed: 'Conta removida. O que já estava marcado continua na agenda.',
  noCalendar: 'A conta não foi vinculada: faltou liberar a agenda. Tente de novo e marque a caixa da agenda no Google.',
  refused: 'Nada mudou: a autorização foi cancelada no Google.',
  failed: 'A conta não foi vinculada: o Google não respondeu como devia. Tente de novo.',
  ended: 'Esta página expirou. Abra-a de novo no Pexaro, na tela Agendamento.',
}

const texts: Record<string, PageTexts> = {
  pt_pt: {
    ...portuguese,
    language: 'pt-PT',
    purpose: 'O assistente faz as marcações na agenda de uma destas contas. Qual delas, escolhe-se no Pexaro.',
    none: 'Ainda não há nenhuma conta associada.',
    link: 'Associar uma conta Google',
    hint: 'A Google vai perguntar se o Pexaro pode ver e alterar a sua agenda. Marque essa caixa.',
    linked: 'Conta associada. Já pode voltar ao Pexaro.',
    noCalendar: 'A conta não foi associada: faltou autorizar a agenda. Tente de novo e marque a caixa da agenda.',
    refused: 'Nada mudou: a autorização foi cancelada na Google.',
    failed: 'A conta não foi associada: a Google não respondeu como devia. Tente de novo.',
    ended: 'Esta página expirou. Abra-a de novo no Pexaro, no ecrã Marcações.',
  },
  en: {
    language: 'en',
    title: 'Google accounts',
    purpose:
      'The assistant books appointments in the calendar of one of these accounts. You choose which one in Pexaro.',
    none: 'No account is linked yet.',
    link: 'Link a Google account',
    hint: 'Google will ask whether Pexaro may see and change your calendar. Tick that box.',
    remove: 'Remove',
    linked: 'The account is linked. You can go back to Pexaro.',
    removed: 'The account is removed. What was booked stays in its calendar.',
    noCalendar:
      'The account is not linked: its calendar was not allowed. Try again and tick the calendar’s box at Google.',
    refused: 'Nothing has changed: you cancelled at Google.',
    failed: 'The account is not linked: Google did not answer as it should. Try again.',
    ended: 'This page has expired. Open it again in Pexaro, on the screen for appointments.',
  },
  es: {
    language: 'es',
    title: 'Cuentas de Google',
    purpose: 'El asistente reserva las citas en el calendario de una de estas cuentas. Tú eliges cuál en Pexaro.',
    none: 'Todavía no hay ninguna cuenta vinculada.',
    link: 'Vincular una cuenta de Google',
    hint: 'Google te preguntará si Pexaro puede ver y cambiar tu calendario. Marca esa casilla.',
    remove: 'Quitar',
    linked: 'Cuenta vinculada. Ya puedes volver a Pexaro.',
    removed: 'Cuenta quitada. Lo que ya estaba reservado sigue en su calendario.',
    noCalendar:
      'La cuenta no se ha vinculado: faltó permitir el calendario. Inténtalo de nuevo y marca su casilla en Google.',
    refused: 'Nada ha cambiado: cancelaste el permiso en Google.',
    failed: 'La cuenta no se ha vinculado: Google no respondió como debía. Inténtalo de nuevo.',
    ended: 'Esta página ha caducado. Ábrela de nuevo en Pexaro, en la pantalla de las citas.',
  },
}

export const textsIn = (language: string): PageTexts => texts[language] ?? portuguese
