/*
 * Shows staff a board with one line for each refund that the store's selector returns, and nothing
 * at all while it returns none. An answer to a line ends in a database write: putting it off
 * stores the amount on the bill, while the other two enter the refund once withPermission lets
 * them through. The board keeps no list of its own, so a line goes only when the selector no
 * longer returns that refund.
 */
import { OrderType } from '../common/orderStatus'
import { giveBack, useRealm } from '../database'
import { order_billing, type Order } from '../database/schema'
import { tellFailure } from '../platform/tellFailure'
import { showToast } from '../platform/toast'
import { startPrinting } from '../print'
import { useAppSelector, useAppStore } from '../store'
import { NoticeBoard, useString } from '../ui'
import { canWait, selectRefundsToTell, type RefundToTell } from './refundsToTell'
import { useMoney } from './useMoney'
import { withPermission } from './withPermission'

/**
 * Tells staff on every device of money that guests have paid too much, until somebody has given it back or put it off.
 * The order's panel shows it all the same.
 */
export function GiveBackNotice() {
  const refunds = useAppSelector(selectRefundsToTell)
  // The database may not be open yet.
  return refunds.length > 0 && <Board refunds={refunds} />
}

function Board({ refunds }: { refunds: readonly RefundToTell[] }) {
  const string = useString()
  const money = useMoney()
  const store = useAppStore()
  const realm = useRealm()

  const putOff = ({ bill, amount }: RefundToTell) =>
    realm.write((edit) => {
      // The sum is stored and not a mere yes, so that a different amount due later can be told
      // from the one put off.
      edit.objectForPrimaryKey(order_billing, bill._id)!.put_off = amount
    })
  const give = ({ order, amount }: RefundToTell, kind: 'cash' | 'offline') =>
    withPermission(store, 'CAN_ISSUE_REFUND', () => {
      // giveBack throws when another till was faster or the bill has changed since the line was
      // drawn; the toast of success and the drawer are then skipped.
      try {
        realm.write((edit) => giveBack(edit, store.getState(), order.order_id!, { amount, kind }))
        showToast(string(kind === 'cash' ? 'refundMarkedCash' : 'refundMarkedOffline'))
        if (kind === 'cash') void startPrinting(store, { kind: 'openDrawerOnly' })
      } catch (error) {
        tellFailure('A refund was not entered', error)
      }
    })
  return (
    <NoticeBoard
      lines={refunds.map((refund) => ({
        id: `${refund.order.order_id} ${refund.amount}`,
        title: string('giveBack', { amount: money(refund.amount) }),
        text: string('paidTooMuch', { order: nameOf(string, refund.order) }),
        answers: [
          ...(canWait(refund.order) ? [{ title: string('later'), onPress: () => putOff(refund) }] : []),
          { title: string('withoutCash'), onPress: () => give(refund, 'offline') },
          { title: string('inCash'), onPress: () => give(refund, 'cash') },
        ],
      }))}
    />
  )
}

/** "#1-36, Table 4" */
function nameOf(string: ReturnType<typeof useString>, { order_seq, name, order_type, table_no }: Order): string {
  // A dine-in order without a table number falls back to its name; without that too, the text is
  // just "#1-36", as empty parts are dropped before joining.
  const place = order_type === OrderType.DineIn && table_no ? string('tableNo', { tableNo: table_no }) : name
  return [`#${order_seq}`, place].filter(Boolean).join(', ')
}
