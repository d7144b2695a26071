/*
 * Turns the refunds selected from the store into tasks, those of the oldest orders first. Giving
 * money back goes through `withPermission` before it is written to the database; putting it off is
 * written straight away. Both writes reach the database through the store.
 */
import { OrderType } from '../../common/orderStatus'
import { getDateTimeInFormat, isToday } from '../../common/time'
import { giveBack, type Realm } from '../../database'
import { openFor } from '../../database/restaurantRealm'
import { order_billing, type Order } from '../../database/schema'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import { useAppSelector, useAppStore, type AppStore } from '../../store'
import { useString } from '../../ui'
import { howPaid } from '../howPaid'
import { canWait, selectRefundsToTell, type RefundToTell } from '../refundsToTell'
import { useMoney } from '../useMoney'
import { withPermission } from '../withPermission'
import type { TaskGroup } from './tasks'

/**
 * Money that guests have paid too much, on every device until somebody has given it back or put it off. The order's panel
 * shows it all the same.
 */
export function useRefundTasks(): TaskGroup {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const refunds = useAppSelector(selectRefundsToTell)
  // The write comes first: if it throws, neither the toast nor the cash drawer follows, and the
  // failure is told instead. Only `cash` opens the drawer.
  const give = ({ order, amount }: RefundToTell, kind: 'cash' | 'offline') =>
    withPermission(store, 'CAN_ISSUE_REFUND', () => {
      try {
        realmOf(store).write((edit) => giveBack(edit, store.getState(), order.order_id!, { amount, kind }))
        showToast(string(kind === 'cash' ? 'refundMarkedCash' : 'refundMarkedOffline'))
        if (kind === 'cash') void startPrinting(store, { kind: 'openDrawerOnly' })
      } catch (error) {
        tellFailure('A refund was not entered', error)
      }
    })

  // `toSorted` sorts a copy, so the array that came from the store keeps its order.
  const tasks = refunds.toSorted(byAge).map((refund) => {
    const amount = money(refund.amount)
    const later = { title: string('later'), onPress: () => putOff(store, refund) }
    // The amount is part of the id, so an order whose refund goes from 5 to 8 becomes a new task.
    // Cash comes last among the answers because the list gives the last one the main place.
    return {
      id: `${refund.order.order_id} ${refund.amount}`,
      title: `${string('giveBack', { amount })}: ${nameOf(string, refund.order)}`,
      text: howPaid(refund.order, refund.bill, money),
      answers: [
        ...(canWait(refund.order) ? [later] : []),
        { title: string('giveBackWithoutCash', { amount }), isDeed: true, onPress: () => give(refund, 'offline') },
        { title: string('giveBackInCash', { amount }), isDeed: true, onPress: () => give(refund, 'cash') },
      ],
    }
  })
  return { about: 'money', icon: 'cash', tasks }
}

/**
 * An order without a time counts as 0 and so comes first.
 */
const byAge = (one: RefundToTell, other: RefundToTell) => (one.order.created_at ?? 0) - (other.order.created_at ?? 0)

function putOff(store: AppStore, { bill, amount }: RefundToTell): void {
  realmOf(store).write((edit) => {
    // Keeps the amount and not a mere flag, so the bill tells how much was put off.
    edit.objectForPrimaryKey(order_billing, bill._id)!.put_off = amount
  })
}

/** Where there are refunds, the database is open. */
const realmOf = (store: AppStore): Realm => openFor.get(store)!.realm

/** "#1-36, Table 4". Numbers begin anew each day, so an order of another one says of which. */
function nameOf(string: ReturnType<typeof useString>, order: Order): string {
  const { order_seq, name, order_type, table_no, created_at } = order
  const place = order_type === OrderType.DineIn && table_no ? string('tableNo', { tableNo: table_no }) : name
  // `created_at` is in seconds and the format takes milliseconds. Order 12 of 5 March, read a day
  // later, ends in `05/03`; on its own day the null is filtered out.
  const day = isToday(created_at) ? null : getDateTimeInFormat((created_at ?? 0) * 1000, 'DD/MM')
  return [`#${order_seq}`, place, day].filter(Boolean).join(', ')
}
