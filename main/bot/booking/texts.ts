/** What a customer hears with either calendar; the other sentences stand with the calendar that says them. */
export const texts = {
  left: 'Tudo bem, saímos do agendamento. Se precisar de mais alguma coisa, é só escrever! 😊',
  unreachable:
    'Não consegui acessar a agenda agora. Por favor, envie a sua última mensagem de novo daqui a pouco, ou escreva *sair*.',
  unavailable: 'No momento não é possível agendar por aqui. Em breve alguém da nossa equipe fala com você.',
  notUnderstood: 'Desculpe, não entendi qual opção você deseja.',

  // Confirm what the calendar has accepted when the model writes no confirmation.
  booked: 'Pronto, o seu agendamento está confirmado! ✅',
  cancelled: 'Pronto, o seu agendamento foi cancelado. ✅',
  moved: 'Pronto, o seu agendamento foi alterado! ✅',
} as const
