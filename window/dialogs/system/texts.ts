export const texts = {
  folder: 'Pasta',
  folderAbove: 'Pasta acima',
  fileName: 'Nome do arquivo',
  emptyFolder: 'Nada para mostrar nesta pasta.',
  unreadable: 'Esta pasta não pôde ser aberta.',
  missing: 'Nada foi encontrado com este nome.',
  exists: 'Já existe um arquivo com este nome.',
  cancel: 'Cancelar',
  open: 'Abrir',
  save: 'Salvar',
  replace: 'Substituir',
}
