import type { Refusal, Reply } from '../service.ts'

const page = (title: string, content: string) => `<!doctype html>
<html lang="pt-BR">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${title}</title>
  <style>
    body { display: grid; place-items: center; min-height: 90vh; font: 16px/1.5 system-ui; background: #f0f4f9 }
    main { width: min(400px, 90vw); padding: 32px; border-radius: 24px; background: white }
    h1 { font-size: 24px }
    label { display: block; margin: 20px 0 }
    input[type='email'] { box-sizing: border-box; width: 100%; padding: 10px; font: inherit }
    button { padding: 8px 20px; border: 0; border-radius: 20px; font: inherit; cursor: pointer }
    button[value='allow'] { color: white; background: #0b57d0 }
  </style>
  <main>${content}</main>
</html>`

/** Where the owner chooses an account and what the application may do with it. */
export const consentPage = page(
  'Fazer login – Contas do Google de faz de conta',
  `
    <h1>O Pexaro quer acessar a sua Conta do Google</h1>
    <form method="post">
      <label>Conta <input type="email" name="email" value="agenda@example.com" required /></label>
      <label>
        <input type="checkbox" name="calendar" />
        Ver, criar, alterar e excluir eventos nas suas agendas
      </label>
      <button name="answer" value="deny" formnovalidate>Cancelar</button>
      <button name="answer" value="allow">Continuar</button>
    </form>`,
)

/** Says what is wrong. Nobody is sent back to the application from here. */
export const errorPage = ({ status, message, fault: { code = '' } }: Refusal): Reply => ({
  status,
  body: page('Acesso bloqueado', `<h1>Acesso bloqueado</h1><p>Erro ${status}: ${code}</p><p>${message}</p>`),
})
