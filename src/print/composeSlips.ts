import { Config } from '../common/config'
import { fetchOrderBillObj } from '../common/orderLookups'
import { prepareComboItems } from '../database/jobs/orderLines'
import type { MenuItem, Order } from '../database/schema'
import {
  createPrinterMappingsHelper,
  generateCashierReportData,
  generateDynamicQrPrintData,
  generatePrintData,
} from '../slips'
import type { PrintDataRecord } from '../slips/printRecord'
import type { AppStore, RootState } from '../store'
import type { Ask } from './printAsk'
import type { AnyRecord } from './printConfig'
import type { PrintRequest } from './printRequest'

/** The slips of an order print, made from what the store holds of its order, dishes and counters. */
export function getPrintingInputData(
  store: AppStore,
  request: PrintRequest,
  orders: readonly Order[],
  guestId?: string | null,
): AnyRecord[] {
  const { realmReducer, user, dashboard } = store.getState()
  const { restaurantDetail: restaurant, orderBillingList, menuItemsList, subCategoryList } = realmReducer
  if (!restaurant) return []

  const whole = orders.map((order) => withVoidedParts(order, menuItemsList))
  const dishes = whole.flatMap(({ items, void_items }) => [...items, ...void_items])
  const ids = new Set(dishes.flatMap((dish) => [dish.item_id, ...dish.combo_items.map((part) => part.mapped_item_id)]))
  const mappings = createPrinterMappingsHelper(
    kitchenCountersOf(store.getState()),
    menuItemsList.filter(({ id }) => ids.has(id)),
    subCategoryList,
  )
  const bills = orders.flatMap(({ order_id }) => fetchOrderBillObj(order_id, orderBillingList) ?? [])
  return generatePrintData(
    whole,
    restaurant,
    request.type,
    request.itr,
    mappings.kitchenCounterMap,
    mappings.itemPrinterMap,
    mappings.subcategoryPrinterMap,
    bills,
    request.counter_id,
    request.qty,
    request.oid,
    user.loggedInUser_Details.user_name,
    Config.cloudFront,
    guestId ?? '',
    request.staffName ? { user_name: request.staffName } : dashboard.staffDetails,
    dashboard.deviceIdentifier ?? '',
    guestAppOf(restaurant),
    request.dishes,
  )
}

/** The restaurant's counters that get dockets; a disabled one still does. */
export function kitchenCountersOf({ realmReducer: { kitchenCounterList, restaurantDetail } }: RootState) {
  return kitchenCounterList.filter(
    ({ restaurant_id, status }) => restaurant_id === restaurantDetail?.id && (status === 1 || status === 6),
  )
}

/** The code with which a table orders until `expiry`; null where the restaurant offers none. */
export function composeTableQr(store: AppStore, { table, expiry }: Ask<'tableQr'>): PrintDataRecord | null {
  const { realmReducer, dashboard } = store.getState()
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant) return null
  return generateDynamicQrPrintData(
    restaurant,
    table.table_id,
    table.table_no,
    expiry,
    guestAppOf(restaurant),
    restaurant.language,
    dashboard.deviceIdentifier ?? '',
    restaurant.settings?.global?.qr_ordering_size || undefined,
  )
}

/** The slip of a cash entry, or the report of the shift that it closed: as it is stored, so that paper says the same. */
export function composeCashSlips(store: AppStore, ask: Ask<'cashEntry' | 'cashier-report'>): AnyRecord[] {
  const { realmReducer, dashboard } = store.getState()
  const shift = ask.kind === 'cashier-report' ? ask.shift : undefined
  const stored = realmReducer.cashReportList.find(
    (report) => shift && report.close_cashier_txn_id === shift.close_cashier_data.txn_id,
  )
  const slips = generateCashierReportData(
    realmReducer.restaurantDetail,
    1,
    shift?.order_details_list ?? [],
    shift?.order_billing_list ?? [],
    shift ? [shift.open_cashier_data] : [],
    shift ? [shift.close_cashier_data] : [],
    ask.drawer && [ask.drawer],
    ask.kind === 'cashEntry' ? [ask.entry] : ask.entries,
    shift && 'report',
    realmReducer.restaurantDetail?.country_code ?? undefined,
    'en-US',
    true,
    stored && [{ ...stored, date: stored.close_cashier_date_time?.split(' ')[0], cash_count_enabled: 0 }],
    dashboard.staffDetails,
    dashboard.deviceIdentifier ?? '',
  )
  // The old format is a single slip, an empty one when something is missing.
  return [slips].flat().filter((slip) => Object.keys(slip).length > 0)
}

const guestAppOf = ({ country_code }: { country_code: string | null }) =>
  country_code === 'ID' ? Config.baseUrlUserAppID : Config.baseUrlUserApp

/**
 * A voided combo no longer lists its parts, but the counters that prepare them must hear of the void. So the parts are
 * added again from the menu.
 */
export function withVoidedParts(order: Order, menu: readonly MenuItem[]): Order {
  const void_items = order.void_items.map((voided) => {
    const combo = !voided.combo_items.length && menu.find(({ id }) => id === voided.item_id)
    return combo ? { ...voided, combo_items: prepareComboItems(combo, menu) } : voided
  })
  return { ...order, void_items }
}
