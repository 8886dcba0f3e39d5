import { plainWords } from './plain-words.ts'

const leaving = [
  '(eu )?(ja )?desist[io]( de (tudo|agendar|marcar|cadastrar))?',
  '((ah|entao) )*deixa( (pra|para) la| quieto| assim| isso)?',
  '(ah )?esquece( isso| tudo)?|esqueca',
  '(eu )?nao (quero|preciso|vou querer) mais( nao| isso)?',
  '(deixa|fica) (para|pra) (a )?proxima',
  '(eu )?ja (comprei|aluguei|fechei|marquei|consegui|achei|encontrei|resolvi) (em |com |n[oa] )?outr[oa]( \\w+)?',
  '(eu )?ja (marquei|agendei)( (com [ao] \\w+|n[ao] \\w+|ai|pessoalmente|pelo \\w+))*',
  'mudei de ideia|outro dia eu vejo|depois eu vejo|agora nao da',
  '(quero )?(sair( d[oa] (agendamento|cadastro|conversa))?|parar|cancelar tudo)|cancela tudo|cancela|cancelar|para',
  '(actually )?(never mind|nevermind|nvm|forget (it|about it)|(ive |i )?(give up|changed my mind)|cancel|stop|exit|quit|leave( it)?)',
  '(i )?((dont|do not) (want|need) (it|this|to) any ?more|no longer (want|need) (it|this|to))|(maybe|some) (an)?other time',
  'olvidalo|dejalo( asi)?|ya no( lo)? quiero|no quiero mas|mejor no|cambie de (idea|opinion)|me arrepenti|cancela(r|lo|la)|salir',
  'mejor (luego|despues)|(mejor )?(luego|despues|al rato) (te|le|les|lo) (digo|aviso|confirmo|veo|checo)|ahorita no( puedo)?',
]
const gives = new RegExp(`^((nao|no|ay|ya) )*(${leaving.join('|')})$`, 'u')

/** Whether somebody no longer wants what he was about to do: "deixa pra lá", "não quero mais, obrigada". */
export const givesUpIn = (text: string): boolean =>
  [text, text.trim().split('\n').at(-1)!].some(words => gives.test(plainWords(words)))
