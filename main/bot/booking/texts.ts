/** What the menu offers, by the numbers that `road/menu.ts` reads. */
export const menuOptions = `1] Agendar um horário
2] Consultar os meus agendamentos
3] Cancelar um agendamento
4] Reagendar um agendamento`

const chooseAgain = `Digite o número da opção desejada:\n\n${menuOptions}\n\nPara sair, escreva *sair*.`

/** What a customer hears with either calendar; the other sentences stand with the calendar that says them. */
export const texts = {
  left: 'Tudo bem, saímos do agendamento: nada foi marcado nem alterado. Se precisar de mais alguma coisa, é só escrever! 😊',
  unreachable:
    'Não consegui acessar a agenda agora. Por favor, envie a sua última mensagem de novo daqui a pouco, ou escreva *sair*.',
  unavailable: 'No momento não é possível agendar por aqui. Em breve alguém da nossa equipe fala com você.',
  closed: 'No momento não é possível agendar por aqui. Desculpe!',
  doubtful:
    'Pedi o cancelamento, mas o agendamento ainda aparece na agenda. A nossa equipe vai conferir e fala com você.',
  doubtfulAlone:
    'Pedi o cancelamento, mas o agendamento ainda aparece na agenda. Consulte de novo daqui a pouco, por favor.',
  failed: 'Ocorreu um erro ao processar a sua solicitação. Por favor, tente novamente.',
  noteIsOptional: 'Sem resposta em 10 minutos, marco sem observação.',
  full: 'Esse dia já está cheio. Para que outro dia você prefere?',
  otherDay: 'Sem problema! Que outro dia e horário você prefere?',
  notUnderstood: `Desculpe, não entendi. ${chooseAgain}`,
  backToMenu: `Tudo bem, nada foi alterado. ${chooseAgain}`,
  unknownCustomer: `Ainda não há agendamentos com o seu número. ${chooseAgain}`,
} as const
