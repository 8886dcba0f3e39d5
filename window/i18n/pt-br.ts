export const ptBr = {
  app: {
    inicio: 'Início',
  },
  inicioT: {
    conectadoAoWhatsApp: 'Conectado ao WhatsApp',
    desconectarWhatsApp: 'Desconectar WhatsApp',
    desconectadoDoWhatsApp: 'Desconectado do WhatsApp',
    conectarWhatsApp: 'Conectar WhatsApp',
  },
  qrcodeDialog: {
    conectarWhatsApp: 'Conectar ao WhatsApp',
    escaneieMsg: 'Escaneie o QR Code abaixo para conectar ao WhatsApp:',
    aguardandoQR: 'Aguardando QR Code...',
  },
  connection: {
    disconnected: 'Ligue o WhatsApp da sua loja ao Pexaro. Leva menos de um minuto.',
    connecting: 'Conectando. Leva só alguns segundos.',
    pairing: 'O código para ligar o celular está pronto.',
    finishing: 'Se você já escaneou o código, a conexão fica pronta em alguns segundos.',
    connected: 'As mensagens da sua loja já chegam ao Pexaro.',
    retrying: 'Sem contato com o WhatsApp. O Pexaro tenta de novo sozinho; se demorar, confira a internet.',
    offline: 'O computador está sem internet. Quando ela voltar, o Pexaro se conecta sozinho.',
  },
  pairing: {
    openWhatsApp: 'Abra o WhatsApp no celular da loja.',
    openMenu: 'Toque em ⋮ no Android ou em Configurações no iPhone.',
    linkDevice: 'Toque em “Dispositivos conectados” e depois em “Conectar dispositivo”.',
    scanCode: 'Aponte a câmera para o código.',
    connecting: 'Conectando o celular...',
  },
  closed: {
    title: 'O Pexaro está fechado',
    message: 'Para continuar, abra o aplicativo de novo.',
  },
}

/** A language has every text of this one. */
export type TranslationTable = typeof ptBr
