import { vouchersFor } from '../../backend/sample/vouchers'
import { untilServerKnows } from '../../src/database'
import { getQrData } from '../../src/payments/duitNow/getQrData'
import { finishOnlinePayment } from '../../src/payments/onlinePayments'
import { generateQrisPaymentLink } from '../../src/payments/qris/generateQrisPaymentLink'
import { selectSettlement } from '../../src/payments/settlement'
import { applyVoucher } from '../../src/payments/vouchers/requests'
import { showPaymentScreen } from '../../src/shared/openPaymentScreen'
import { ActionTypes, follow } from '../../src/store'
import type { Till } from '../page/app'
import { pay, unpaid } from './pay'
import { pickOrder } from './pick'
import type { Step } from './step'

/**
 * A guest scans a code for one table or two. While it is on show it follows the bill. Staff may close it and take
 * something else, but the guest can still pay.
 */
export const showCode: Step = async function* (till, chance) {
  const orders = unpaid(till)
  const first = pickOrder(orders, chance)
  const second = chance.happens(0.2) && orders.find((order) => order !== first)
  const orderIds = [first, second].flatMap((order) => (order && order.order_id) || [])
  if (!till.state.user.netStatus || !showPaymentScreen(till.store, { orderIds })) return
  const close = follow(
    till.store,
    (state) => [selectSettlement(state).due],
    ([due]) => void (due > 0 ? till.askBank(() => askForCode(till)) : finishOnlinePayment(till.store)),
  )
  yield
  close()
  if (selectSettlement(till.state).due > 0 && chance.happens(0.5)) yield* pay(till, chance)
  till.backToDesk()
}

async function askForCode(till: Till): Promise<unknown> {
  if (till.state.realmReducer.restaurantDetail?.country_code === 'ID') return generateQrisPaymentLink(till.store)
  return (await untilServerKnows(till.store)) && getQrData(till.state)
}

/** A guest has a voucher, perhaps one that is used up, and pays the rest. Whoever gets no answer tries once more. */
export const redeemVoucher: Step = async function* (till, chance) {
  const order = pickOrder(unpaid(till), chance)
  if (!till.state.user.netStatus || !order || !showPaymentScreen(till.store, { orderIds: [order.order_id!] })) return
  const { title, code } = chance.pick(vouchersFor(till.state.realmReducer.restaurantDetail))
  till.store.dispatch({ type: ActionTypes.SET_SELECTED_VOUCHER, payload: { title } })
  till.store.dispatch({ type: ActionTypes.SET_VOUCHER_CODE, payload: code })
  if (await applyVoucher(till.state, code)) await applyVoucher(till.state, code)
  yield* pay(till, chance)
}
