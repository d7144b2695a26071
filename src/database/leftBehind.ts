import { string } from '../i18n'
import { wait } from '../platform/timers'
import type { AppStore } from '../store'
import { openFor } from './restaurantRealm'
import { cash_mgt_entry, order_billing, order_detail, staff_attendance, type Order, type RecordType } from './schema'

const lookEvery = 100
const mostNumbers = 12

/** What only this device would know of after a log-out, told for staff. Empty when the server and the kitchen have it all. */
export function leftBehind(store: AppStore): string {
  const realm = openFor.get(store)?.realm
  if (!realm || realm.isClosed) return ''
  const unsent = <T extends RecordType>(type: T) =>
    realm.isSent ? [] : realm.objects(type).records.filter(({ _id }) => realm.isUnsent(type, _id))
  const changed = new Set([...unsent(order_detail), ...unsent(order_billing)].map(({ order_id }) => order_id))
  const orders = realm.objects(order_detail).records.filter(({ order_id }) => changed.has(order_id))
  const [cash, stays] = [unsent(cash_mgt_entry).length, unsent(staff_attendance).length]
  const atServer = [
    orders.length && string('leftOrders', { numbers: numbersOf(orders) }),
    cash && string('leftCash', { count: cash }),
    stays && string('leftClockTimes', { count: stays }),
  ].filter(Boolean)
  const onPaper = realm.owes.map(({ record }) => record as Order)
  return [
    atServer.length && string('notAtServer', { what: atServer.join(', ') }),
    onPaper.length && string('notOnPaper', { what: string('leftOrders', { numbers: numbersOf(onPaper) }) }),
  ]
    .filter(Boolean)
    .join('\n')
}

/** Staff log out although they have read that. */
export function leaveBehind(store: AppStore): void {
  const realm = openFor.get(store)?.realm
  if (realm && !realm.isClosed) realm.leaveDebtsToStaff()
}

/** Gives the server and the printers some time to get everything. Resolves early if they have, or nobody waits any more. */
export async function untilNothingIsLeft(store: AppStore, patience: number, isWanted = () => true): Promise<void> {
  for (let waited = 0; waited < patience && isWanted() && leftBehind(store); waited += lookEvery) await wait(lookEvery)
}

function numbersOf(orders: readonly Order[]): string {
  const numbers = [...new Set(orders.map(({ order_seq }) => `#${order_seq}`))]
  const more = numbers.length - mostNumbers
  return numbers.slice(0, mostNumbers).join(', ') + (more > 0 ? ` +${more}` : '')
}
