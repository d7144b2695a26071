/*
 * Opens the cash drawer with a float, moves cash in and out of it, and closes it after a count.
 * Each step checks first whether a drawer is in the state it needs and otherwise ends at once. The
 * yields hand control back to the caller between preparing and acting, so the state may be
 * different afterwards.
 */
import { moveCash } from '../../src/cash/drawer'
import { entryOf } from '../../src/cash/form/entryForm'
import { isClosingBlocked } from '../../src/cash/shift/activeOrders'
import {
  approveClosing,
  offerClosing,
  openCashier,
  startClosing,
  startCount,
  startOpening,
} from '../../src/cash/shift/steps'
import { enter } from '../../src/cash/till'
import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import { newCashEntry } from '../../src/database'
import { selectAbandonedDrawers, selectDrawer } from '../../src/store/selectors/cashiers'
import type { Till } from '../page/app'
import { finishOrders } from './finishOrders'
import type { Step } from './step'

const isOpenAt = (till: Till) => isDrawerOpen(selectDrawer(till.state))

export const open: Step = async function* (till, chance) {
  if (isOpenAt(till)) return
  startOpening(till)
  yield
  // A draw of 3 makes a float of 150, and a draw of 0 opens the drawer empty.
  const amount = 50 * chance.below(5)
  openCashier(till, newCashEntry(till.state, { type: AppConstants.kOpenCashier, amount, reason: 'Opening Cash Float' }))
}

export const close: Step = async function* (till, chance) {
  // With no drawer open here, the first abandoned one is closed instead.
  const drawer = isOpenAt(till) ? selectDrawer(till.state) : selectAbandonedDrawers(till.state)[0]
  if (!drawer) return
  if (isClosingBlocked(till.state)) await finishOrders(till)
  startCount(till.store, drawer)
  startClosing(till)
  // The drawer is counted before the form is filled in.
  const { cash_in_drawer } = till.state.realmReducer.cashMgtList.find(({ _id }) => _id === drawer._id)!
  // At times the count is one short: 250 in the drawer is entered as 249. It is fixed before the
  // yield, so cash that moves during it is not in the amount.
  const amount = (cash_in_drawer ?? 0) - (chance.happens(0.3) ? 1 : 0)
  yield
  const form = { staffName: 'Priya', amount, amountError: null, reason: 'eodUpdate', typedReason: '' } as const
  offerClosing(till, entryOf(till.state, AppConstants.kCloseCashier, form))
  // A manager is fetched, and once more if cash has moved meanwhile.
  for (let calls = 0; calls < 2; calls++) {
    // Read anew in each round, because the first approval may leave another attempt behind. When
    // none is left, the step is done.
    const attempt = till.state.realmReducer.closeCashierReportObject
    if (!attempt) return
    yield
    approveClosing(till, attempt)
  }
}

const move = (type: string): Step =>
  async function* (till, chance) {
    if (!isOpenAt(till)) return
    yield
    const entry = newCashEntry(till.state, { type, amount: 1 + chance.below(20), reason: 'Purchases' })
    enter(till, moveCash, entry, 'cashInDoneSuccess')
  }

export const putIn = move(AppConstants.kCashIn)
export const takeOut = move(AppConstants.kCashOut)
