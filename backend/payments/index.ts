/*
 * Lets devices start and cancel charges, and adds the voucher routes. The requested channel picks
 * the way to pay, the charge is opened under the account's restaurant, and a table keyed by that
 * way shapes the answer. Refusals come back as plain text and leave through `turnedDown`.
 */
import { Config } from '../../src/common/config'
import { done, refused, type Reply, type Request, type Route } from '../router'
import { amountOf, cancelCharge, openCharge, recordedAs, type Charge, type Way } from './charges'
import { voucherRoutes } from './vouchers'

export { chargeTables } from './charges'
export { sendQrisPage } from './qrisPage'

/** The payment service. No money moves here: the page of trials plays the guest's bank and the card terminal. */
export const routes: Route[] = [
  { method: 'POST', path: 'payments/api/v1/payment/initiate', handle: initiate },
  { method: 'POST', path: 'payments/api/v1/pinelab/cancel', handle: cancel },
  ...voucherRoutes,
]

/** What a device needs to know of a new charge, by the way to pay. */
const details: Record<Way, (charge: Charge, order_id: string) => object> = {
  // The amount covers all shares, while `order_id` names just the first order asked for: shares of
  // 20 and 30 give 50.
  terminal: (charge, order_id) => ({
    pineLabsResponseCode: 0,
    amount: amountOf(charge),
    order_id,
    invoice_number: charge.invoice,
    pineLabsPtrId: charge.reference,
    MerchantID: charge.restaurant_id,
  }),
  duitNow: (charge) => ({ data: { qr_data: `Sample DuitNow code for RM ${amountOf(charge)}, ${charge.invoice}` } }),
  qris: ({ invoice }) => ({
    // Devices reach the sample server's pages only below the back office.
    payment_page_url: `${Config.baseUrlPartnerID}pay/${invoice}`,
    req: { order: { invoice_number: invoice } },
  }),
}

async function initiate({ account, body, pool }: Request): Promise<Reply> {
  const way = (Object.keys(recordedAs) as Way[]).find((one) => recordedAs[one].payment_channel === body.payment_channel)
  if (!way) return turnedDown('There is no such way to pay')

  // The main order goes first because `ids[0]` is the one named in the answer. A repeated id does
  // no harm, as `openCharge` drops duplicates.
  const ids = [body.order_id, ...(Array.isArray(body.merged_order_ids) ? body.merged_order_ids : [])].map(String)
  // Anything but 32 lower-case hex digits, a missing number included, becomes undefined, and
  // `openCharge` then makes a new one.
  const invoice = /^[0-9a-f]{32}$/.exec(String(body.invoice_number))?.[0]
  const charge = await openCharge(pool, { restaurant: account.restaurant_id, way, orderIds: ids, invoice })
  return typeof charge === 'string' ? turnedDown(charge) : created(details[way](charge, ids[0]))
}

async function cancel({ account, body, pool }: Request): Promise<Reply> {
  const invoice = String(body.transaction_number)
  // This is true again for a charge that is already cancelled or failed, so a device may repeat
  // its request. It is false for a paid charge and for another restaurant's.
  const isCancelled = await cancelCharge(pool, account.restaurant_id, invoice)
  return isCancelled ? created({ ResponseCode: 0 }) : turnedDown('The terminal cannot cancel this payment')
}

const created = (data: object) => done({ httpStatus: 201, http: { code: 201 }, meta: { success: true }, data })

export const turnedDown = (message: string) => ({
  ...refused(message),
  http: { code: 400 },
  meta: { success: false, message },
})
