/*
 * Builds the host's own pages as strings of HTML: the pairing form, the help with the certificate,
 * the counter's list of devices, and a page that only leads on. All but the last are put into the
 * frame that `page` supplies. A pairing code travels behind the "#" of the address, from the QR
 * code over the welcome page to the pairing form, and scripts in the pages pass it on. The server
 * sees it only when the form is posted.
 */
import type { IncomingMessage } from 'node:http'
import { toString as drawQr } from 'qrcode'
import { languageFor, type Language } from '../src/i18n/languages'
import { devicesTexts } from '../src/i18n/texts/devices'
import type { Device } from './devices'

/** The language of the browser that asks, as far as there are texts in it. */
export const languageOf = ({ headers }: IncomingMessage): Language =>
  languageFor(headers['accept-language']?.slice(0, 2))
/**
 * Where a language stands in the entry of each text. The Record type makes the compiler ask for a
 * column as soon as a language is added.
 */
const columns: Record<Language, 0 | 1> = { en: 0, id: 1 }

/**
 * Fixes the language once, so that the pages name only the text: with `id`, `text('pair')` reads
 * `devicesTexts.pair[1]`.
 */
const textsIn = (language: Language) => (key: keyof typeof devicesTexts) => devicesTexts[key][columns[language]]

/** For a browser that the host doesn't know yet. */
export function pairingPage(language: Language, isCounter: boolean, trouble?: 'wrongCode' | 'tooManyTries'): string {
  const text = textsIn(language)
  // The hint is put between <p> and </p>, so the counter's two texts close one paragraph and open
  // the next in their middle.
  const hint = isCounter ? `${text('newBrowser')}</p><p>${text('codeAtHand')}` : text('typeCode')
  // The script sets `touchPoints` first, because the code's submit() sends the form at once and
  // the server can't learn the number from the request's headers. It takes the code out of the
  // address before it submits, or a reload would send a used code again. The nine characters
  // allowed are the eight of a code and its hyphen.
  return page(
    text('pairThisDevice'),
    `<p>${hint}</p>
    <form method="post" action="/pair">
      <input name="code" placeholder="ABCD-2345" maxlength="9" autocomplete="off" autocapitalize="characters"
        aria-label="${text('pairingCode')}" required autofocus>
      <input type="hidden" name="touchPoints">
      <button>${text('pair')}</button>
    </form>
    <p role="alert">${trouble ? text(trouble) : ''}</p>
    <script>
      document.forms[0].touchPoints.value = navigator.maxTouchPoints
      const code = location.hash.slice(1)
      if (code) {
        history.replaceState(null, '', '/pair')
        document.forms[0].code.value = code
        document.forms[0].submit()
      }
    </script>`,
    language,
  )
}

/** Helps a new device to the certificate. It comes over plain HTTP, which works without one. */
export function welcomePage(secureOrigin: string): string {
  // The script removes the steps for the other kind of device; "Macintosh" counts as Apple's
  // because iPads can call themselves that. It adds the "#" part to the link, so that the code
  // survives the change from HTTP to HTTPS. With "no-cors" the fetch succeeds on any answer, even
  // one the page may not read, and a failed one is ignored. It is tried at the start and whenever
  // the page is visible again, such as on the way back from the settings, and then the browser
  // moves on by itself.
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

/**
 * What the counter shows to a new device. Null takes its place when the door has no invitation,
 * and the page then says that the network is off.
 */
export interface PairingOffer {
  /** Where a new device begins, without and with the code. */
  address: string
  /**
   * With its hyphen, as `issue` returns it.
   */
  code: string
}

/** The counter's page for letting tablets and phones in. */
export async function devicesPage(
  language: Language,
  offer: PairingOffer | null,
  devices: readonly Device[],
  own?: Device,
): Promise<string> {
  // Without `own` no row is marked as this device.
  const content = (await invitation(language, offer)) + listOf(language, devices, own)
  return page(textsIn(language)('tabletsAndPhones'), content, language)
}

async function invitation(language: Language, offer: PairingOffer | null): Promise<string> {
  const text = textsIn(language)
  if (!offer) return `<p>${text('networkIsOff')}</p>`
  const qr = await drawQr(`${offer.address}/#${offer.code}`, { type: 'svg', margin: 0 })
  // A code lives ten minutes. The page loads itself again after nine, 540,000 milliseconds, and
  // gets a new code with that, so the one on the screen has about a minute left at the least.
  return `<div class="offer">${qr}<div>
      <p>${text('scanToPair')}</p>
      <p><b>${offer.address}</b></p>
      <p>${text('pairingCode')}</p>
      <p><b class="code">${offer.code}</b></p>
      <p>${text('pairingCodeHint')}</p>
    </div></div>
    <script>setTimeout(() => location.reload(), 9 * 60000)</script>`
}

/** An open app asks or is asked for something all the time. */
const hereWithin = 60_000

function listOf(language: Language, devices: readonly Device[], own?: Device): string {
  const text = textsIn(language)
  const locale = { en: 'en-GB', id: 'id-ID' }[language]
  // A device without a `lastHereAt` counts as last seen when it was paired, so a new one shows as
  // here at once.
  const rows = devices.map(({ id, name, pairedAt, lastHereAt = pairedAt }) => {
    const seen = new Date(lastHereAt)
    // Formatted on the host, so the times are in this machine's time zone and not in the
    // browser's.
    const lastHere = `${text('lastHere')} ${seen.toLocaleString(locale, { dateStyle: 'medium', timeStyle: 'short' })}`
    // Seen 59 seconds ago is still "here now"; at exactly 60 seconds the date and time appear
    // instead.
    const presence = Date.now() - seen.getTime() < hereWithin ? text('hereNow') : lastHere
    const paired = `${text('pairedAt')} ${new Date(pairedAt).toLocaleDateString(locale, { dateStyle: 'medium' })}`
    // The name is escaped because `page` inserts the body as it is.
    return `<tr><td>${escape(name)}${id === own?.id ? ` <b>${text('thisDevice')}</b>` : ''}
      <small>${presence}, ${paired}</small></td>
      <td><form method="post" action="/devices/remove"><button name="id" value="${id}">${text('remove')}</button></form>
      </td></tr>`
  })
  return `<h2>${text('paired')}</h2><table>${rows.join('')}</table>`
}

/** Leads on to `path`. A browser that comes from another site sends its cookie only with this second request. */
export const comeBackPage = (path: string) =>
  `<!doctype html><meta http-equiv="refresh" content="0;url=${escape(path)}"><title>CorvanaPartner</title>`

/**
 * Turns the signs that mean something in HTML into numbered references: "<" becomes "&#60;". Both
 * kinds of quotes are among them, so the result also fits into an attribute, where `comeBackPage`
 * puts its path.
 */
const escape = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/**
 * Title and body go in unchanged and must be finished HTML. English is the default for the welcome
 * page, which has no other language.
 */
const page = (title: string, body: string, language: Language = 'en') => `<!doctype html>
<html lang="${language}">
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
  td small { display: block; color: #5B6575 }
  td:last-child { text-align: right } td button { color: #E83F3F; background: none; padding: 4px 0 }
  .offer { display: flex; flex-wrap: wrap; gap: 32px } .offer svg { width: 220px } .offer p { margin: 0 0 8px }
  .code { font-size: 30px; letter-spacing: 2px }
  [role=alert] { color: #E83F3F }
</style>
<main><h1>${title}</h1>${body}</main>
</html>`
