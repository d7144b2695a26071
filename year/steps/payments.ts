import { isReceived } from '../../src/common/orderStatus'
import { cashMethod, withoutPayment } from '../../src/payments/paymentRecords'
import { selectSettlement } from '../../src/payments/settlement'
import { takePayment } from '../../src/payments/takePayment'
import { openPineLabTerminal } from '../../src/payments/terminal/terminalActions'
import { giveUpPayment } from '../../src/shared/cardTerminalPayments'
import { showPaymentScreen } from '../../src/shared/openPaymentScreen'
import * as command from '../../src/store/commands'
import { selectIsCashierClosed, selectLacksCounter } from '../../src/store/selectors/cashiers'
import { pickOrder } from './pick'
import type { Step } from './step'

const card = { name: 'Credit Card', config_id: 'offline_credit_card', data: { channel_id: 'offline_credit_card' } }

export const settle: Step = async function* (till, chance) {
  const { running } = till.tabs()
  const due = running.filter(({ isPaid }) => !isPaid).map(({ orderDetailObj }) => orderDetailObj)
  const order = pickOrder(due, chance)
  if (!order || !showPaymentScreen(till.store, { orderIds: [order.order_id!] })) return
  const method = chance.happens(0.7) ? cashMethod : card
  const mayTake = method !== cashMethod || !(selectIsCashierClosed(till.state) || selectLacksCounter(till.state))
  if (mayTake) {
    yield
    const { due } = selectSettlement(till.state)
    await takePayment(till.store, { method, amount: chance.happens(0.2) ? Math.min(due, 5) : due })
  }
  till.backToDesk()
}

/** A guest goes to the card terminal. Until they have paid, staff wait, do something else, or give it up and take cash. */
export const askTerminal: Step = async function* (till, chance) {
  const entry = chance.pick(till.tabs().running.filter(({ isPaid }) => !isPaid))
  if (!entry || !showPaymentScreen(till.store, { orderIds: [entry.orderDetailObj.order_id!] })) return
  const isAsking = await openPineLabTerminal(till.store)
  if (isAsking) yield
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
  yield
  const payment = chance.pick(bill.payments.filter(isReceived))
  await till.ask(command.deletePayment, { order, bill: withoutPayment(bill, payment), payment })
}
