/*
 * Compares drawers, journal, closing reports and bills, which each tell of the same cash. One
 * check splits the journal into the shifts of a drawer and holds the drawer's sum and the closing
 * reports against them. The other follows cash given back on bills to the journal entries of the
 * same id. Both return sentences, and none if the books agree.
 */
import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { intoDrawer, isSameCounter, shiftsOf, type Shift } from '../../src/common/cashShift'
import { roundUptoN } from '../../src/common/money'
import { isReceived } from '../../src/common/orderStatus'
import type { CashDrawer, CashEntry } from '../../src/database/schema'
import { completedIn } from '../../src/slips/cash/closedShift'
import type { Books } from './books'

type CashBooks = Pick<Books, 'cash_mgt' | 'cash_mgt_entry' | 'cash_report' | 'order_detail' | 'order_billing'>

/**
 * An open drawer holds what its shift comes to. Each closing has one report, of all the cash that belongs to its shift,
 * and of all that was sold for cash in it.
 */
export function cashBelongsToShifts(books: CashBooks): string[] {
  const { cash_mgt: drawers, cash_mgt_entry: journal, cash_report: reports } = books
  return drawers.flatMap((drawer) => {
    const shifts = shiftsOf(journal, drawer)
    const last = shifts.at(-1)
    // Only a last shift without a closing still has cash in the drawer; after a closing, or before
    // any shift, zero is due.
    const due = last && !last.closings.length ? total(last) : 0
    const holds = `the drawer "${drawer.counter_name}" holds ${drawer.cash_in_drawer}, its shift comes to ${due}`
    const closings = journal.filter((entry) => isClosing(entry) && isSameCounter(entry, drawer))
    const faults = closings.flatMap((closing) => {
      // This compares by identity, so shifts have to hold the journal's own entry objects.
      const shift = shifts.find((each) => each.closings.includes(closing))
      const own = reports.filter(({ close_cashier_txn_id }) => close_cashier_txn_id === closing.txn_id)
      // No report and two reports are both faults, and so is a closing that is in no shift.
      if (!shift || own.length !== 1) return `${nameOf(closing)} has ${shift ? own.length : 'no shift and its'} reports`
      const told = [own[0].expected_cash_in_drawer, own[0].cash_in_sales].map(Number)
      // Must stay in the order of the amounts told, expected cash before sales, since they are
      // compared by place.
      const owed = [total(shift), sales(shift, drawer, books)]
      const isRight = told.every((amount, place) => amount === owed[place])
      return isRight ? [] : `${nameOf(closing)}: its report tells ${told}, not ${owed}`
    })
    return drawer.cash_in_drawer === due ? faults : [holds, ...faults]
  })
}

const total = ({ entries }: Shift<CashEntry>) => roundUptoN(sum(entries, intoDrawer))

function sales(shift: Shift<CashEntry>, drawer: CashDrawer, { order_detail, order_billing }: CashBooks): number {
  // Sales are found by way of orders: those completed in the shift lead to their bills, and of
  // these only received cash payments at this drawer's counter count.
  const ids = new Set(completedIn(shift, order_detail).map(({ order_id }) => order_id))
  const payments = order_billing.filter(({ order_id }) => ids.has(order_id)).flatMap((bill) => bill.payments)
  const isCash = (payment: (typeof payments)[number]) =>
    isReceived(payment) && payment.payment_method?.toLowerCase() === 'cash' && isSameCounter(payment, drawer)
  return roundUptoN(sum(payments.filter(isCash), ({ amount }) => amount ?? 0))
}

const isClosing = ({ type }: CashEntry) => type === AppConstants.kCloseCashier

/** Cash that went back to guests has left a drawer once: tills that both say so name the same transaction. */
export function givesBackOnce({ cash_mgt_entry: journal, order_billing: bills }: Books): string[] {
  const given = bills.flatMap(({ given_back }) => given_back).filter(({ kind }) => kind === 'cash')
  return given.flatMap(({ id, amount }) => {
    const entries = journal.filter(({ txn_id }) => txn_id === id)
    // The length is checked because every is true of an empty list. For 5 given back, two entries
    // of 5 with its id pass, while 5 and 4 don't.
    const isOnce = entries.length > 0 && entries.every((entry) => entry.amount === amount)
    return isOnce
      ? []
      : `${amount} went back to guests, and out of the drawer as ${JSON.stringify(entries.map(nameOf))}`
  })
}

/**
 * Entries are dated in seconds, and Date takes milliseconds.
 */
const nameOf = ({ type, amount, reason, created_at }: CashEntry) =>
  `${type} of ${amount} (${reason}) at ${new Date(created_at! * 1000).toISOString()}`
