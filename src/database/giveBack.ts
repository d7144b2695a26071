import { refundOf, refundsOfGuests, settledBy } from '../billing/refunds'
import { coinOf } from '../billing/roundOff'
import { givenBack } from '../billing/splits'
import { openBalance } from '../billing/storedBill'
import { AppConstants } from '../common/appConstants'
import { nowInSeconds } from '../common/clock'
import { roundUptoN } from '../common/money'
import { Refusal } from '../common/orderEnding'
import { isDrawerOpen } from '../common/orderStatus'
import { string } from '../i18n'
import type { RootState } from '../store'
import { selectCounterName, selectLacksCounter } from '../store/selectors/cashiers'
import type { Editor } from './engine/editor'
import { drawerIn, hashOf, moveCash, newCashEntry } from './jobs/cashJournal'
import { order_billing, order_billing_given_backSchema, order_detail, rd, type Bill, type Order } from './schema'
import { newRecord } from './schema/records'

/** Enters that staff have handed back what guests have paid too much: on the bill and, if it was cash, in the drawer. */
export function giveBack(
  edit: Editor,
  state: RootState,
  orderId: string,
  { amount, kind }: { amount: number; kind: 'cash' | 'offline' },
): void {
  const [order] = edit.objects(order_detail, { order_id: orderId })
  const [bill] = edit.objects(order_billing, { order_id: orderId })
  const refund = refundOf(order, bill)
  if (refund?.isGiven) throw new Refusal(string('givenBackAlready'))
  // Another till has changed the bill. The next notice says what goes back by now.
  if (refund?.amount !== amount) throw new Refusal(string('billHasChanged'))
  if (bill.settlements.length) throw new Refusal(string('refundIfSettlement'))
  const staff_name = state.dashboard.staffDetails?.user_name
  const isCash = kind === AppConstants.cash
  if (isCash && selectLacksCounter(state)) throw new Refusal(string('noCashDrawerAndRecieptPrinterMapped'))
  const txn_id = noteGivenBack(edit, order, bill, { amount, kind, staff_name }, isCash ? selectCounterName(state) : '')
  if (!isCash) return

  const drawer = drawerIn(edit, state)
  const isShort = isDrawerOpen(drawer) && roundUptoN(drawer!.cash_in_drawer) < amount
  if (isShort) throw new Refusal(string('notEnoughCashToGiveRefund'))
  const entry = { type: AppConstants.kCashOut, amount, reason: refundReason(order), txn_id }
  moveCash(edit, state, newCashEntry(state, entry), { refusal: 'openCashierRefundCash' })
}

/**
 * The guests owe or get back so much less from now on. Returns the transaction: it is made of the money that it is
 * about, so tills that give it back apart write the same one, and it leaves the drawer once.
 */
export function noteGivenBack(
  edit: Editor,
  order: Order,
  bill: Bill,
  given: { amount: number; kind: string; staff_name?: string | null },
  counterName: string | null = '',
): string {
  const guest_amounts = refundsOfGuests(bill).flatMap(({ guest_id, open }) => (open ? { guest_id, amount: open } : []))
  const whose = guest_amounts.map(({ guest_id }) => guest_id).join()
  const id = hashOf(`${bill.order_id} ${givenBack(bill)}+${given.amount} ${counterName ?? ''}${whose}`, 16)
  const entry = { ...given, id, guest_amounts, epoch: nowInSeconds() }
  bill.paid_guests.push(...settledBy(id, bill))
  bill.given_back.push(newRecord(order_billing_given_backSchema, entry))
  bill.put_off = null
  bill.balance = openBalance(bill, coinOf(edit.objects(rd)[0], order.order_type))
  return id
}

export const refundReason = ({ order_no }: Order): string => `Customer Refund #${order_no}`
