import { isReceived } from '../../src/common/orderStatus'
import { cashMethod, withoutPayment } from '../../src/payments/paymentRecords'
import { selectSettlement } from '../../src/payments/settlement'
import { takePayment } from '../../src/payments/takePayment'
import { showPaymentScreen } from '../../src/shared/openPaymentScreen'
import * as command from '../../src/store/commands'
import { selectIsCashierClosed, selectLacksCounter } from '../../src/store/selectors/cashiers'
import type { Step } from './step'

const card = { name: 'Credit Card', config_id: 'offline_credit_card', data: { channel_id: 'offline_credit_card' } }

export const settle: Step = async function* (till, chance) {
  const { running } = till.tabs()
  const entry = chance.pick(running.filter(({ isPaid }) => !isPaid))
  if (!entry || !showPaymentScreen(till.store, { orderIds: [entry.orderDetailObj.order_id!] })) return
  const method = chance.happens(0.7) ? cashMethod : card
  const mayTake = method !== cashMethod || !(selectIsCashierClosed(till.state) || selectLacksCounter(till.state))
  if (mayTake) {
    yield
    const { due } = selectSettlement(till.state)
    await takePayment(till.store, { method, amount: chance.happens(0.2) ? Math.min(due, 5) : due })
  }
  till.backToDesk()
}

export const deletePayment: Step = async function* (till, chance) {
  const { running, past } = till.tabs()
  const paid = [...running, ...past].filter(({ orderBillObj }) => orderBillObj.payments.some(isReceived))
  const entry = chance.pick(paid)
  if (!entry) return
  yield
  const { orderDetailObj: order, orderBillObj: bill } = entry
  const payment = chance.pick(bill.payments.filter(isReceived))
  await till.ask(command.deletePayment, { order, bill: withoutPayment(bill, payment), payment })
}
