import { AppConstants } from '../common/appConstants'
import { changeRefusal } from '../common/orderEnding'
import { fetchOrderDetailObj } from '../common/orderLookups'
import { OrderType } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import { string } from '../i18n'
import { shortTitle } from '../orders/orderLabels'
import { refundDue } from '../orders/refund/refundRules'
import { showAlert } from '../platform/alert'
import { writeMoney } from '../shared/useMoney'
import { follow, type AppStore } from '../store'

/** Nobody on duty could give anything back. */
const offDuty: readonly string[] = [AppConstants.LOCK_SCREEN, AppConstants.TIMEOUT_SCREEN]

/**
 * Tells staff, whichever screen they are on, when money has come in that a guest didn't owe: by a card or a code that
 * was paid late, or because two tills took the same bill. It stays until somebody has read it, or given the money back.
 */
export function tellOverpayments(store: AppStore): () => void {
  let known: readonly Bill[] = []
  const untold = new Set<string | null>()
  const shown = new Map<string | null, () => void>()
  const dueBack = (bill: Bill) => {
    const order = fetchOrderDetailObj(bill.order_id, store.getState().realmReducer.orderList)
    return { order, amount: order?.is_refunded ? 0 : toGiveBack(order, bill) }
  }
  const tell = (bill: Bill) => {
    const { order, amount } = dueBack(bill)
    shown.get(bill.order_id)?.()
    if (!order || amount === 0) return
    const money = writeMoney(store.getState())(amount)
    const table = order.order_type === OrderType.DineIn && order.table_no
    const place = table ? `, ${string('tableNo', { tableNo: table })}` : ''
    const title = string('giveBack', { amount: money })
    const text = string('paidTooMuch', { order: `${shortTitle(order)}${place}` })
    shown.set(bill.order_id, showAlert(title, text, [{ text: string('AlertOKBtn') }]))
  }

  return follow(
    store,
    ({ realmReducer, sideMenu }) => [realmReducer.orderBillingList, offDuty.includes(sideMenu.currentScreen)],
    ([bills, isNobodyThere]) => {
      const before = new Set(known)
      for (const bill of bills.filter((each) => !before.has(each))) {
        const earlier = known.find(({ order_id }) => order_id === bill.order_id)
        if (earlier && (bill.paid ?? 0) > (earlier.paid ?? 0)) untold.add(bill.order_id)
        else if (shown.has(bill.order_id) && dueBack(bill).amount === 0) shown.get(bill.order_id)!()
      }
      known = bills
      if (isNobodyThere) return
      for (const bill of bills) if (untold.delete(bill.order_id)) tell(bill)
    },
  )
}

/** An order that has been deleted owes nothing, whatever still stands on its bill. */
export const toGiveBack = (order: Order | undefined, bill: Bill): number =>
  changeRefusal(order) === 'orderDeleted' ? (bill.paid ?? 0) : refundDue(bill)
