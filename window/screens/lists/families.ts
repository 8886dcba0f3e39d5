/** Named lists of one kind: the selected one counts, and only while the feature is on. */
export type ListFamily = NumberFamily | typeof fileLists

export type NumberFamily = typeof exclusionLists | typeof vipLists

const numberLists = {
  noEntries: { numeros: [] },
  onlyList: 'lists.onlyNumberList',
  isNewListSelected: true,
} as const

export const exclusionLists = {
  ...numberLists,
  feature: 'LISTA_EXCLUSAO',
  lists: 'NAO_RESPONDER',
  selected: 'LISTA_SELECIONADA_EXCLUIR',
  texts: 'listaExclusaoT',
  title: 'listaExclusaoT.listaDeExclusao',
  choose: 'listaExclusaoT.selecioneUmaLista',
  enterNumber: 'listaExclusaoT.digiteUmNumeroParaExcluir',
  number: 'listaExclusaoT.numeroParaExcluir',
} as const

export const vipLists = {
  ...numberLists,
  feature: 'LISTA_RESPONDER',
  lists: 'SOMENTE_RESPONDER',
  selected: 'LISTA_SELECIONADA_RESPONDER',
  texts: 'listaVipT',
  title: 'listaVipT.listaVip',
  choose: 'listaVipT.selecioneLista',
  enterNumber: 'listaVipT.digiteUmNumeroParaResponder',
  number: 'listaVipT.numeroParaResponder',
} as const

export const fileLists = {
  noEntries: { arquivos: [], prompts: [] },
  onlyList: 'lists.onlyFileList',
  isNewListSelected: false,
  feature: 'LISTA_ARQUIVOS',
  lists: 'LISTA_DE_ARQUIVOS_COMPLETA',
  selected: 'LISTA_SELECIONADA_ARQUIVOS',
  texts: 'listadearquivosT',
  title: 'listadearquivosT.listaDeArquivos',
  choose: 'listadearquivosT.selecioneUmaLista',
} as const
