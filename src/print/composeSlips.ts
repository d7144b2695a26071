import { Config } from '../common/config'
import { prepareComboItems } from '../database/jobs/orderLines'
import type { MenuItem, Order } from '../database/schema'
import { string } from '../i18n'
import { showToast } from '../platform/toast'
import { createPrinterMappingsHelper, generatePrintData } from '../slips'
import type { AppStore } from '../store'
import type { AnyRecord } from './printConfig'
import type { PrintRequest } from './printRequest'

/** The slips of an order print, made from what the store holds of its order, dishes and counters. */
export function getPrintingInputData(
  store: AppStore,
  request: PrintRequest,
  givenOrders?: readonly Order[],
): AnyRecord[] {
  const { realmReducer, user, dashboard, payments } = store.getState()
  const { restaurantDetail: restaurant, orderList, orderBillingList } = realmReducer
  if (!restaurant) return []

  const orders = givenOrders ?? orderList.filter(({ order_id }) => order_id === request.order_id).slice(0, 1)
  const dishes = orders.flatMap((order) => [...order.items, ...order.void_items])
  const itemIds = new Set(dishes.map(({ item_id }) => item_id))
  const subcategoryIds = new Set(dishes.map(({ subcategory_id }) => subcategory_id))

  const mappings = createPrinterMappingsHelper(
    realmReducer.kitchenCounterList.filter(
      ({ restaurant_id, status }) => restaurant_id === restaurant.id && (status === 1 || status === 6),
    ),
    realmReducer.menuItemsList.filter(({ id }) => itemIds.has(id)),
    realmReducer.subCategoryList.filter(({ id }) => subcategoryIds.has(id)),
  )
  const bills = orders.flatMap(({ order_id }) => orderBillingList.find((bill) => bill.order_id === order_id) ?? [])
  const records = generatePrintData(
    orders.map((order) => withVoidedParts(order, realmReducer.menuItemsList)),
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
    payments.guestId ?? '',
    dashboard.staffDetails,
    dashboard.deviceIdentifier ?? '',
    restaurant.country_code === 'ID' ? Config.baseUrlUserAppID : Config.baseUrlUserApp,
  )
  if (records.length > 0) showToast(string('printingInProgress'))
  return records
}

/** An order forgets the parts of a combo that is voided, but whoever prepares them has to hear of the void. */
function withVoidedParts(order: Order, menu: readonly MenuItem[]): Order {
  const void_items = order.void_items.map((voided) => {
    const combo = !voided.combo_items.length && menu.find(({ id }) => id === voided.item_id)
    return combo ? { ...voided, combo_items: prepareComboItems(combo, menu) } : voided
  })
  return { ...order, void_items }
}
