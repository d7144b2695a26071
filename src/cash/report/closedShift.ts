import { isSameCounter } from '../../common/cashShift'
import { now } from '../../common/clock'
import { fetchOrderBillObj } from '../../common/orderLookups'
import { getObjectIdFromDate } from '../../database/restaurantSubscriptions'
import type { CashEntry, CashReport } from '../../database/schema'
import { objectIdAt } from '../../database/schema/objectId'
import type { Ask } from '../../print/printAsk'
import { generateCashierReportData } from '../../slips'
import { reportToStore } from '../../slips/cash/cashierReport'
import { completedIn, shiftEndedBy } from '../../slips/cash/closedShift'
import type { RootState } from '../../store'

/** All that a report is made from, on the screen as on paper. */
export type ShiftRecords = Omit<Ask<'cashier-report'>, 'kind'>

export function findClosedShift({ realmReducer }: RootState, closing: CashEntry): ShiftRecords {
  const { cashMgtEntryList, cashMgtList, orderList, orderBillingList } = realmReducer
  const ended = shiftEndedBy(closing, cashMgtEntryList)
  const orders = completedIn(ended, orderList)
  const shift = {
    open_cashier_data: ended.opening,
    close_cashier_data: closing,
    order_details_list: orders,
    order_billing_list: orders.flatMap(({ order_id }) => fetchOrderBillObj(order_id, orderBillingList) ?? []),
  }
  const drawer = cashMgtList.find((each) => isSameCounter(each, closing))
  // Another till may have begun the next shift already.
  return { shift, drawer: drawer && { ...drawer, active_epoch: null }, entries: ended.entries }
}

/**
 * The report as it is shown and stored, its amounts as plain numbers. Null when the figures can't be worked out. Of a
 * shift that is older than this device's orders, the server adds how much of the cash was sales.
 */
export function reportOf(state: RootState, { shift, drawer, entries }: ShiftRecords): Partial<CashReport> | null {
  const { open_cashier_data: opened, close_cashier_data: closed } = shift
  const { restaurantDetail: restaurant } = state.realmReducer
  const country = restaurant?.country_code ?? undefined
  const figures = generateCashierReportData(
    restaurant,
    1,
    shift.order_details_list,
    shift.order_billing_list,
    [opened],
    [closed],
    drawer && [drawer],
    entries,
    'report',
    country,
    'en-US',
    false,
    [],
    state.dashboard.staffDetails,
    state.dashboard.deviceIdentifier,
  )
  if (!figures.cashier_open_date) return null
  const hasOrders = objectIdAt((opened.created_at ?? 0) * 1000) >= getObjectIdFromDate(1, now())
  const unknown = hasOrders ? {} : { cash_in_sales: null, cash_in_others: null }
  return { ...reportToStore(figures, opened, closed, country), ...unknown }
}
