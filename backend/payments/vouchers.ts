/*
 * Lists a restaurant's vouchers by title and redeems one as a payment on a bill. Redeeming finds
 * the voucher, checks the bill and the limits, and records the payment within a single edit. Uses
 * have no counter of their own: they are read from the payments on the bills. Refusals return
 * before the edit has changed anything.
 */
import { AppConstants } from '../../src/common/appConstants'
import { nowInSeconds } from '../../src/common/clock'
import { paymentRefusal } from '../../src/common/orderEnding'
import { isPaid, isReceived } from '../../src/common/orderStatus'
import { newUuid } from '../../src/common/randomText'
import { order_billing, order_detail, rd, type Bill } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { paymentsTexts } from '../../src/i18n/texts/payments'
import { done, refused, type Reply, type Request, type Route } from '../router'
import { vouchersFor } from '../sample/vouchers'
import { readAsServer, writeAsServer } from '../sync'
import { recordPayment } from './recordPayment'

/** The vouchers of a head office. Devices learn their titles; only guests know the codes. */
export const voucherRoutes: Route[] = [
  {
    method: 'GET',
    path: 'api/discount-coupons/hqs/:hq_id/restaurants/:restaurant_id',
    handle: async ({ account, pool }) => {
      // The ids in the path are not read; the account decides whose vouchers are listed.
      const [restaurant] = await readAsServer(pool, account.restaurant_id, rd)
      return done({ data: vouchersFor(restaurant).map(({ title }) => ({ title })) })
    },
  },
  { method: 'POST', path: 'api/discount-coupons/vouchers', handle: redeem },
]

/** A voucher pays once for an order, and no more than is due. Deleting its payment frees it again. */
async function redeem({ account, body, headers, pool }: Request): Promise<Reply> {
  // Devices tell the refusals apart by their words, in the language that they asked for.
  const language = headers['accept-language']?.startsWith('id') ? 1 : 0
  // The status and error stand after the spread, so they win over what `refused` may have set.
  const refusal = (httpStatus: 400 | 404, key: keyof typeof paymentsTexts): Reply => ({
    ...refused(paymentsTexts[key][language], httpStatus),
    httpStatus,
    error: httpStatus === 404 ? AppConstants.kNotFound : AppConstants.kBadRequest,
  })

  // An object id begins with its time of creation, so an id for the moment 86,400 seconds ago
  // serves as a lower bound for bills of the last 24 hours.
  const yesterday = objectIdAt((nowInSeconds() - 86_400) * 1000)
  return writeAsServer(pool, account.restaurant_id, (edit) => {
    const vouchers = vouchersFor(edit.objects(rd)[0])
    const voucher = vouchers.find(({ title, code }) => title === body.title && code === body.code)
    if (!voucher) return refusal(404, 'voucherDoesNotExists')

    const { title, code, value, leastBill, usesPerDay } = voucher
    const hasIt = ({ payments }: Bill) => payments.some((payment) => isReceived(payment) && payment.code === code)
    const ofOrder = { order_id: String(body.order_id) }
    const [order] = edit.objects(order_detail, ofOrder)
    const [bill] = edit.objects(order_billing, ofOrder)
    // This counts bills, not payments, and goes by the bill's age. With `usesPerDay` at 2, two
    // such bills refuse a third.
    const uses = edit.objects(order_billing, { _id: { atLeast: yesterday } }).filter(hasIt).length
    const isOpen = bill && !isPaid(bill) && !paymentRefusal(order)
    if (!isOpen || (bill.bill_total ?? 0) < leastBill) return refusal(400, 'conditionsNotSatisfied')
    // The bill itself is checked besides, since one older than a day is not among the counted
    // uses.
    if (uses >= usesPerDay || hasIt(bill)) return refusal(400, 'voucherLimitExceeded')
    // A voucher worth 20 on a balance of 12 pays 12, and the other 8 are not kept.
    const payment = {
      payment_id: newUuid(),
      payment_method: AppConstants.kVoucher,
      payment_channel: AppConstants.kOfflineVoucher,
      amount: Math.min(value, bill.balance ?? 0),
      title,
      code,
    }
    recordPayment(edit, bill, payment)
    return done()
  })
}
