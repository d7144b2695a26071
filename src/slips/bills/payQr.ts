/*
 * Adds the code for online payment to a bill, under a line of text that invites the guest to scan
 * it. The conditions are checked together, and a single one that fails leaves both rows out. The
 * amount is read back from the printed rows, so the language has to match theirs.
 */
import { FontAlign, FontSize, FontType, type PrintLanguage } from '../constants'
import { formatv2, Scan_to_Pay_Now } from '../layout/rows'
import type { PrintLine } from '../printRecord'
import type { SlipRestaurant } from '../printSettings'
import { isCounterOrder } from '../texts/orderTexts'
import { amountToBePaid } from './billRows'
import type { BillSlip } from './billSlip'

/** The code by which a guest pays at the table; nothing where there is nothing to pay, or no way to. */
export function payQrRows(
  slip: BillSlip,
  restaurant: SlipRestaurant,
  userAppBaseUrl: string,
  language: PrintLanguage,
): PrintLine[] {
  const { platform, order_type } = slip.body
  const isPayable =
    restaurant.settings?.global?.enable_qr_on_print === 1 &&
    platform === 'corvana' &&
    isCounterOrder(order_type, language) &&
    amountToBePaid(slip, language) > 0 &&
    !blocksOnlinePayment(restaurant)
  return isPayable ? [Scan_to_Pay_Now(language), qrString(slip, userAppBaseUrl)] : []
}

function blocksOnlinePayment({ block_pmt }: SlipRestaurant): boolean {
  // A missing list gives an empty set, so nothing counts as blocked.
  const blocked = new Set(block_pmt?.map(({ payment_method }) => payment_method?.toUpperCase()))
  // One open way is enough for the code: with WALLET and CARD blocked but not NET-BANKING, it
  // still prints.
  return ['WALLET', 'CARD', 'NET-BANKING'].every((method) => blocked.has(method))
}

function qrString(slip: BillSlip, userAppBaseUrl: string): PrintLine {
  const cell = { name: generatePaymentUrl(slip, userAppBaseUrl), qrsize: 400 }
  return formatv2('qrString', [cell], FontSize.SMALL, FontType.BOLD, FontAlign.CENTER)
}

function generatePaymentUrl({ body }: BillSlip, userAppBaseUrl: string): string {
  return `${userAppBaseUrl}/payments/${body.order_id}?qr=true`
}
