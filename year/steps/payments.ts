/*
 * Plays what happens to payments at a till: bills are settled whole, together or by guest, the
 * card terminal is asked, and received payments are deleted. The settling steps draw an order by
 * chance and go on only if `showPaymentScreen` agrees. Three of them then hand over to `pay` with
 * `yield*`, so its pauses become theirs, while the terminal step takes the payment itself. A step
 * that finds nothing suitable ends early.
 */
import { isReceived } from '../../src/common/orderStatus'
import { isOnlinePaymentEntry } from '../../src/payments/methods/offeredMethods'
import { withoutPayment } from '../../src/payments/paymentRecords'
import { isSettledAsWhole, owedOn, selectSettlement } from '../../src/payments/settlement'
import { takePayment } from '../../src/payments/takePayment'
import { openPineLabTerminal } from '../../src/payments/terminal/terminalActions'
import { giveUpPayment } from '../../src/shared/cardTerminalPayments'
import { showPaymentScreen } from '../../src/shared/openPaymentScreen'
import { ActionTypes } from '../../src/store'
import * as command from '../../src/store/commands'
import { card, pay, unpaid } from './pay'
import { pickOrder } from './pick'
import type { Step } from './step'

export const settle: Step = async function* (till, chance) {
  const order = pickOrder(unpaid(till), chance)
  if (order && showPaymentScreen(till.store, { orderIds: [order.order_id!] })) yield* pay(till, chance)
}

/** One guest pays for two tables. */
export const settleTogether: Step = async function* (till, chance) {
  const orders = unpaid(till)
  const first = pickOrder(orders, chance)
  const others = orders.filter((order) => order !== first)
  // With one unpaid order `others` is empty, the second pick is undefined and `flatMap` drops it;
  // the length check below then ends the step. With orders 4, 7 and 9 and 7 drawn first, the ids
  // are 7 and either 4 or 9.
  const orderIds = [first, pickOrder(others, chance)].flatMap((order) => order?.order_id ?? [])
  if (others.length && showPaymentScreen(till.store, { orderIds })) yield* pay(till, chance)
}

/** A guest of a split bill pays for what they had. */
export const settleShare: Step = async function* (till, chance) {
  const orders = unpaid(till).filter((order) => order.guests.length && !isSettledAsWhole(till.billOf(order)!))
  const order = pickOrder(orders, chance)
  if (!order || !showPaymentScreen(till.store, { orderIds: [order.order_id!] })) return
  // Only guests that pass `owedOn` can be drawn; if there is none, null is dispatched.
  const payload = chance.pick(till.billOf(order)!.guests.filter(owedOn))?.guest_id ?? null
  till.store.dispatch({ type: ActionTypes.SET_GUEST_ID, payload })
  yield* pay(till, chance)
}

/** A guest goes to the card terminal. Until they have paid, staff wait, do something else, or give it up and take cash. */
export const askTerminal: Step = async function* (till, chance) {
  const entry = chance.pick(till.tabs().running.filter(({ isPaid }) => !isPaid))
  if (!entry || !showPaymentScreen(till.store, { orderIds: [entry.orderDetailObj.order_id!] })) return
  const isAsking = await openPineLabTerminal(till.store)
  if (isAsking) yield
  // Read after the pause, because others may have acted meanwhile: without a selected payment or
  // an amount due, the step just returns to the desk.
  const payment = till.state.payments.selectedPineLabPaymentObj
  const { due } = selectSettlement(till.state)
  if (isAsking && payment && due > 0 && chance.happens(0.5)) {
    await giveUpPayment(payment)
    await takePayment(till.store, { method: card, amount: due })
  }
  till.backToDesk()
}

export const deletePayment: Step = async function* (till, chance) {
  const { running, past } = till.tabs()
  const paid = [...running, ...past].filter(({ orderBillObj }) => orderBillObj.payments.some(isReceived))
  const order = pickOrder(
    paid.map(({ orderDetailObj }) => orderDetailObj),
    chance,
  )
  const bill = order && till.billOf(order)
  if (!bill) return
  // Order and bill were chosen before this pause and aren't looked up again, so the command
  // carries them as they were then.
  yield
  const payment = chance.pick(bill.payments.filter(isReceived))
  if (isOnlinePaymentEntry(payment.payment_channel, till.state.realmReducer.paymentConfigList)) return
  await till.ask(command.deletePayment, { order, bill: withoutPayment(bill, payment), payment })
}
