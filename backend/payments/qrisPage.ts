/*
 * Shows a QRIS charge as a page with its amount and a QR code. The invoice in the address leads to
 * the stored charge, from which the amount is summed up anew.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Pool } from 'pg'
import QRCode from 'qrcode'
import { getLocaleNumber } from '../../src/common/money'
import { amountOf, findCharge } from './charges'

/** The page that a guest who pays by QRIS is shown. False for every other request. */
export async function sendQrisPage(pool: Pool, request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  // The 32 hex digits must be followed by the end or a query, which is the form that `initiate`
  // accepts from devices.
  const invoice = request.url?.match(/^\/office\/pay\/([0-9a-f]{32})(\?|$)/)?.[1]
  const charge = invoice && (await findCharge(pool, invoice))
  if (!charge || charge.way !== 'qris') return false

  const amount = `Rp ${getLocaleNumber('ID', amountOf(charge))}`
  const code = await QRCode.toString(`Sample QRIS code for ${amount}, ${invoice}`, { type: 'svg' })
  // A device may ask again with the same invoice, which replaces the shares of an open charge. A
  // cached page could then show the earlier amount.
  response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' })
  response.end(`<!doctype html>
<html lang="id">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>QRIS</title>
    <style>
      body { display: grid; place-content: center; justify-items: center; gap: 16px; height: 100vh; margin: 0;
        font: 16px/1.5 system-ui, sans-serif; text-align: center; color: #1f2733; background: #f5f7fb; }
      h1, p { margin: 0 16px; }
      svg { width: min(400px, 84vw); border-radius: 12px; }
    </style>
  </head>
  <h1>${amount}</h1>
  ${code}
  <p>Pindai kode ini dengan aplikasi bank atau dompet digital Anda.</p>
  <p lang="en"><small>A sample: the guest pays on the server's page of trials.</small></p>
</html>`)
  return true
}
