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
  conexaoT: {
    disconnected: 'Ligue o WhatsApp da sua loja ao Pexaro. Leva menos de um minuto.',
    connecting: 'Conectando. Leva só alguns segundos.',
    pairing: 'O código para ligar o celular está pronto.',
    connected: 'As mensagens da sua loja já chegam ao Pexaro.',
    retrying: 'Sem contato com o WhatsApp no momento. O Pexaro tenta de novo sozinho.',
    offline: 'O computador está sem internet. Quando ela voltar, o Pexaro se conecta sozinho.',
  },
  parearT: {
    abrir: 'Abra o WhatsApp no celular da loja.',
    menu: 'Toque em ⋮ no Android ou em Configurações no iPhone.',
    dispositivos: 'Toque em “Dispositivos conectados” e depois em “Conectar dispositivo”.',
    apontar: 'Aponte a câmera para o código.',
  },
  encerradoT: {
    titulo: 'O Pexaro está fechado',
    mensagem: 'Para continuar, abra o aplicativo de novo.',
  },
}

/** A language has every text of this one. */
export type TranslationTable = typeof ptBr
