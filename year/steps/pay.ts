import type { Chance } from '../../backend/sample/random'
import { cashMethod } from '../../src/payments/paymentRecords'
import { selectSettlement } from '../../src/payments/settlement'
import { takePayment } from '../../src/payments/takePayment'
import { selectIsCashierClosed, selectLacksCounter } from '../../src/store/selectors/cashiers'
import type { Till } from '../page/app'
import type { Doing } from './step'

export const card = {
  name: 'Credit Card',
  config_id: 'offline_credit_card',
  data: { channel_id: 'offline_credit_card' },
}

/** Takes cash or a card for what the payment screen shows, at times only a part of it. */
export async function* pay(till: Till, chance: Chance): Doing {
  const method = chance.happens(0.7) ? cashMethod : card
  const mayTake = method !== cashMethod || !(selectIsCashierClosed(till.state) || selectLacksCounter(till.state))
  if (mayTake) {
    yield
    const { due, kind } = selectSettlement(till.state)
    const isPart = kind !== 'guest' && chance.happens(0.2)
    await takePayment(till.store, { method, amount: isPart ? Math.min(due, 5) : due })
  }
  till.backToDesk()
}

/** The orders that guests have yet to pay for. */
export const unpaid = (till: Till) =>
  till
    .tabs()
    .running.filter(({ isPaid }) => !isPaid)
    .map(({ orderDetailObj }) => orderDetailObj)
