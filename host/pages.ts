import { toString as drawQr } from 'qrcode'
import type { Device } from './devices'

/** For a browser that the host doesn't know yet. */
export function pairingPage(isCounter: boolean, trouble = ''): string {
  const hint = isCounter
    ? `This browser is new to CorvanaPartner. Open the address that its start printed (it ends in <code>?key=…</code>):
      that lets the browsers of this machine in. From then on <a href="/devices">Tablets and phones</a> shows the code
      for new devices.</p><p>If you have such a code, type it here.`
    : 'Type the code that the counter shows under "Tablets and phones".'
  return page(
    'Pair this device',
    `<p>${hint}</p>
    <form method="post" action="/pair">
      <input name="code" placeholder="ABCD-2345" maxlength="9" autocomplete="off" autocapitalize="characters"
        aria-label="Pairing code" required autofocus>
      <button>Pair</button>
    </form>
    <p role="alert">${trouble}</p>
    <script>
      const code = location.hash.slice(1)
      if (code) {
        history.replaceState(null, '', '/pair')
        document.forms[0].code.value = code
        document.forms[0].submit()
      }
    </script>`,
  )
}

/** Helps a new device to the certificate. It comes over plain HTTP, which works without one. */
export function welcomePage(secureOrigin: string): string {
  return page(
    'CorvanaPartner on this device',
    `<p>Once for each tablet and phone:</p>
    <ol>
      <li><a class="button" href="/corvana-partner.crt">Get the certificate</a></li>
      <li class="android">Open <b>Settings</b>, search for <b>CA certificate</b>, choose <b>Install anyway</b> and the
        file <b>corvana-partner.crt</b>.</li>
      <li class="ios">Open <b>Settings</b>, tap <b>Profile Downloaded</b> and <b>Install</b>. Then switch it on under
        <b>General, About, Certificate Trust Settings</b>.</li>
      <li>Come back to this page. <a class="button" id="open" href="${secureOrigin}/pair">Open CorvanaPartner</a></li>
      <li>Choose <b>Add to Home screen</b> in the browser's menu: from there it opens as an app.</li>
    </ol>
    <p>The certificate lets this device recognise the restaurant's own counter, and nothing else.</p>
    <script>
      const isApple = /iPad|iPhone|Macintosh/.test(navigator.userAgent)
      document.querySelector(isApple ? '.android' : '.ios').remove()
      const open = document.getElementById('open')
      open.href += location.hash
      // Only a device that has the certificate gets an answer.
      const tryOut = () =>
        fetch('${secureOrigin}/hello', { mode: 'no-cors' }).then(() => location.replace(open.href), () => {})
      document.addEventListener('visibilitychange', () => document.hidden || tryOut())
      tryOut()
    </script>`,
  )
}

export interface PairingOffer {
  /** Where a new device begins, without and with the code. */
  address: string
  code: string
}

/** The counter's page for letting tablets and phones in. */
export async function devicesPage(offer: PairingOffer | null, devices: readonly Device[], own?: Device) {
  return page('Tablets and phones', (await invitation(offer)) + listOf(devices, own))
}

async function invitation(offer: PairingOffer | null): Promise<string> {
  if (!offer) {
    return `<p>CorvanaPartner answers this machine only. To use it on the restaurant's tablets and phones, start it with
      the setting <code>network</code> set to <code>on</code>.</p>`
  }
  const qr = await drawQr(`${offer.address}/#${offer.code}`, { type: 'svg', margin: 0 })
  return `<div class="offer">${qr}<div>
      <p>Scan this with the new device, or open</p>
      <p><b>${offer.address}</b></p>
      <p>Pairing code</p>
      <p><b class="code">${offer.code}</b></p>
      <p>It works once, within ten minutes.</p>
    </div></div>
    <script>setTimeout(() => location.reload(), 9 * 60000)</script>`
}

function listOf(devices: readonly Device[], own?: Device): string {
  const rows = devices.map(({ id, name, pairedAt }) => {
    const since = new Date(pairedAt).toLocaleString('en-GB', { dateStyle: 'medium', timeStyle: 'short' })
    return `<tr><td>${escape(name)}${id === own?.id ? ' <b>(this one)</b>' : ''}</td><td>${since}</td>
      <td><form method="post" action="/devices/remove"><button name="id" value="${id}">Remove</button></form></td></tr>`
  })
  return `<h2>Paired</h2><table>${rows.join('')}</table>`
}

/** Leads on to `path`. A browser that comes from another site sends its cookie only with this second request. */
export const comeBackPage = (path: string) =>
  `<!doctype html><meta http-equiv="refresh" content="0;url=${escape(path)}"><title>CorvanaPartner</title>`

const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

const page = (title: string, body: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { font: 18px/1.5 system-ui, sans-serif; color: #1F2733; background: #F5F7FB; margin: 0; padding: 24px }
  main {
    max-width: 640px; margin: 6vh auto; background: #fff; border: 1px solid #E3E9F1; border-radius: 12px; padding: 32px;
  }
  h1 { font-size: 26px; margin: 0 0 16px } h2 { font-size: 19px; margin: 32px 0 8px }
  form { display: inline-flex; flex-wrap: wrap; gap: 8px }
  li { margin: 16px 0 }
  input {
    font: inherit; font-size: 22px; letter-spacing: 2px; width: 9em; padding: 8px 12px; border: 1px solid #DFDFDF;
    border-radius: 8px;
  }
  button, .button {
    display: inline-block; font: inherit; color: #fff; background: #3366FF; border: 0; border-radius: 8px;
    padding: 10px 20px; text-decoration: none; cursor: pointer;
  }
  table { width: 100%; border-collapse: collapse } td { padding: 8px 0; border-top: 1px solid #E3E9F1 }
  td:last-child { text-align: right } td button { color: #E83F3F; background: none; padding: 4px 0 }
  .offer { display: flex; flex-wrap: wrap; gap: 32px } .offer svg { width: 220px } .offer p { margin: 0 0 8px }
  .code { font-size: 30px; letter-spacing: 2px }
  [role=alert] { color: #E83F3F }
</style>
<main><h1>${title}</h1>${body}</main>
</html>`
