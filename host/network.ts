/*
 * Prepares what the restaurant's tablets and phones meet on the network: the app and the back
 * office over HTTPS, and a welcome page over plain HTTP that hands out the certificate. The
 * address is worked out first, the authority is opened for it, and one certificate then serves
 * both secure servers. Nothing listens here yet; the caller puts the returned servers behind its
 * ports.
 */
import { createServer } from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import { join } from 'node:path'
import { toString as drawQr } from 'qrcode'
import { isMoved, networkAddress } from './address'
import { installable, issueCertificate, openAuthority } from './authority'
import { serveBackOffice } from './backOffice'
import { guarded } from './guard'
import type { Inside } from './inside'
import { roomForCookies } from './ownWindow'
import { welcomePage } from './pages'
import { sendPage } from './replies'
import { serveApp } from './requests'

/** The side of the host that the restaurant's tablets and phones see. */
export function openToNetwork(setting: string, port: number, dataDir: string, inside: Inside) {
  const authorityFile = join(dataDir, 'network.json')
  const address = networkAddress(setting, authorityFile)
  const authority = openAuthority(authorityFile, address)
  const origin = `https://${address}:${port}`
  const invitation = `http://${address}:${port}`
  const options = { ...issueCertificate(authority), ...roomForCookies }
  // With `isCounter` false the launch key lets nobody in here, and without an invitation the
  // devices page issues no code.
  const door = { origin, isCounter: false, invitation: null }
  return {
    invitation,
    secure: serveApp(createSecureServer(options), door, inside),
    backOffice: serveBackOffice(createSecureServer(options), door, inside),
    welcome: guarded(createServer(), invitation, (_request, response, { pathname }) => {
      if (pathname !== '/corvana-partner.crt') return sendPage(response, welcomePage(origin))
      response.writeHead(200, { 'content-type': 'application/x-x509-ca-cert' }).end(installable(authority))
    }),
    async greeting() {
      const code = inside.codes.issue()
      // Browsers don't send what follows the "#". The welcome page's script carries the code on to
      // the pairing form.
      const qr = await drawQr(`${invitation}/#${code}`, { type: 'terminal', small: true })
      const warning = `This machine is no longer ${address}, where its tablets and phones look for it. Give it this address again.`
      const hint = `Tablets and phones: scan this within ten minutes, or see http://localhost:${port}/devices`
      return isMoved(address) ? warning : `${hint}\n${qr}\n  ${invitation}, pairing code ${code}\n`
    },
  }
}
