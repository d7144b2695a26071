import { AppConstants } from '../../common/appConstants'
import { convertToDecimal } from '../../common/money'
import { fetchOrderBillObj } from '../../common/orderLookups'
import { OrderStatus } from '../../common/orderStatus'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import { counterMark } from '../../database'
import type { CashEntry, CashReport } from '../../database/schema'
import type { Ask } from '../../print/printAsk'
import { generateCashierReportData } from '../../slips'
import { reportAmounts, type CashierReportFigures } from '../../slips/cash/cashierReport'
import type { RootState } from '../../store'
import { selectDrawer } from '../../store/selectors/cashiers'

/** All that a report is made from, on the screen as on paper. */
export type ShiftRecords = Omit<Ask<'cashier-report'>, 'kind'>

/** The shift that `closed` ended; with billing counters, as far as it took place at this device. */
export function findClosedShift(state: RootState, closed: CashEntry): ShiftRecords | null {
  const { restaurantDetail, cashMgtEntryList, orderList, orderBillingList } = state.realmReducer
  const { device_id, counter_name } = counterMark(state)
  const own = cashMgtEntryList.filter((entry) => (entry.device_id ?? '') === device_id)
  const opened = lastOpening(own, closed)
  if (!opened) return null
  // Another device of this counter began the shift: this one's last opening is of an earlier shift.
  const atCounter = cashMgtEntryList.filter((entry) => (entry.counter_name ?? '') === counter_name)
  if (timeOf(lastOpening(atCounter, closed) ?? opened) > timeOf(opened)) return null

  const [start, end] = [timeOf(opened), timeOf(closed)]
  const entries = (isMultipleCashierEnabled(restaurantDetail) ? own : cashMgtEntryList).filter(
    (entry) => entry.type !== AppConstants.kDrawerKick && timeOf(entry) >= start && timeOf(entry) <= end,
  )
  const orders = orderList.filter(
    ({ order_status, completed_at }) =>
      order_status === OrderStatus.Served && (completed_at ?? 0) > start && (completed_at ?? 0) < end,
  )
  const shift = {
    open_cashier_data: opened,
    close_cashier_data: closed,
    order_details_list: orders,
    order_billing_list: orders.flatMap(({ order_id }) => fetchOrderBillObj(order_id, orderBillingList) ?? []),
  }
  const drawer = selectDrawer(state)
  // Another till may have begun the next shift already.
  return { shift, drawer: drawer && { ...drawer, active_epoch: null }, entries }
}

/** The report as it is shown and stored, its amounts as plain numbers. Null when the figures can't be worked out. */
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
  return {
    ...counterMark(state),
    ...convertReportRes(figures, country),
    open_cashier_epoch: opened.created_at,
    open_cashier_date_time: figures.open_cashier_date_time,
    close_cashier_epoch: closed.created_at,
    close_cashier_date_time: figures.close_cashier_date_time,
    close_cashier_txn_id: closed.txn_id,
    close_cashier: figures.close_cashier,
    staff_name: figures.staff_name,
  }
}

/** Amounts and date as they are stored: on paper they have the country's form. */
const convertReportRes = (figures: Partial<CashierReportFigures>, country?: string) => ({
  ...Object.fromEntries(reportAmounts.map((name) => [name, String(convertToDecimal(figures[name], country))])),
  date: figures.cashier_open_date?.split('/').reverse().join('-'),
})

const timeOf = ({ created_at }: CashEntry) => created_at ?? 0

const lastOpening = (entries: readonly CashEntry[], closed: CashEntry) =>
  entries
    .filter((entry) => entry.type === AppConstants.kOpenCashier && timeOf(entry) < timeOf(closed))
    .sort((a, b) => timeOf(a) - timeOf(b))
    .at(-1)
