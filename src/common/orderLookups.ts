import { log } from './log'
import { getLocaleNumber, parseValueUptoNDigit } from './money'
import { isDrawerOpen } from './orderStatus'
import { isMultipleCashierEnabled, type BillingCounter, type RestaurantSwitches } from './restaurantSettings'

type Id = string | number | null | undefined
type List<T> = readonly T[] | null | undefined
type ForOrder = { readonly order_id?: Id }

/** Ids come as numbers from some servers and as texts from others; an empty one belongs to nothing. */
const isSameId = (left: Id, right: Id) => Boolean(left) && String(left) === String(right)

export const fetchOrderDetailObj = <Order extends ForOrder>(orderId: Id, orders: List<Order>): Order | undefined =>
  findByOrderId(orderId, orders)

export const fetchOrderBillObj = <Bill extends ForOrder>(orderId: Id, bills: List<Bill>): Bill | undefined =>
  findByOrderId(orderId, bills)

const answers = new WeakMap<object, Map<Id, unknown>>()

/** Selectors ask at every dispatch, and the day's lists are long: a frozen one is searched once for each id. */
function findByOrderId<T extends ForOrder>(orderId: Id, records: List<T>): T | undefined {
  const search = () => records?.find((record) => isSameId(record.order_id, orderId))
  if (!records || !Object.isFrozen(records)) return search()
  const known = answers.get(records) ?? new Map<Id, unknown>()
  answers.set(records, known)
  if (!known.has(orderId)) known.set(orderId, search())
  return known.get(orderId) as T | undefined
}

/** The app itself doesn't call this: the orders of merged bills, in the order of the bills. */
export const getAllOrderDetailObject = <Order extends ForOrder>(bills: List<ForOrder>, orders: List<Order>): Order[] =>
  (bills ?? []).flatMap((bill) => fetchOrderDetailObj(bill.order_id, orders) ?? [])

interface Share {
  readonly guest_id?: Id
  readonly balance?: number | null
}
interface BalancedBill<Guest extends Share = Share> {
  readonly balance?: number | null
  readonly guests?: List<Guest>
}

/** One guest's share of a split bill. */
export function getGuestBill<Guest extends Share>(
  bill: BalancedBill<Guest> | null | undefined,
  guestId: Id,
): Guest | undefined {
  if (!bill) log('getGuestBill: there is no bill')
  return bill?.guests?.find((guest) => guest.guest_id === guestId)
}

/**
 * The app itself doesn't call this, its payment screen asks `selectSettlement`: it fills an amount field with what is
 * still due of one guest, of all merged bills or of the bill.
 */
export function getBalance(
  setText: ((text: string | number) => void) | null | undefined,
  setAmount: (amount: number) => void,
  mergedBills: List<BalancedBill>,
  bill: BalancedBill | null | undefined,
  country: string | null | undefined,
  guestId?: Id,
): void {
  try {
    const balance = guestId
      ? getGuestBill(bill, guestId)!.balance
      : mergedBills?.length
        ? mergedBills.reduce((sum, merged) => sum + (merged.balance || 0), 0)
        : bill!.balance
    setAmount(parseValueUptoNDigit(balance))
    setText?.(getLocaleNumber(country, balance))
  } catch (cause) {
    log('getBalance', cause)
  }
}

interface Drawer {
  readonly counter_name?: string | null
  readonly device_id?: string | null
  readonly active_epoch?: number | null
}

/** The cash drawer of a billing counter where several cashiers work, else the restaurant's only one. */
export const getCashMgtObject = <T extends Drawer>(
  restaurant: RestaurantSwitches | null | undefined,
  drawers: List<T>,
  counterName: string | null | undefined,
): T | undefined =>
  isMultipleCashierEnabled(restaurant)
    ? drawers?.find((drawer) => drawer.counter_name === counterName)
    : drawers?.find((drawer) => !drawer.counter_name && !drawer.device_id)

/**
 * Those that were open when the restaurant changed its counters, and at which no device works any more. Any device may
 * close them; no cash goes in.
 */
export const abandonedDrawers = <T extends Drawer>(
  restaurant: RestaurantSwitches | null | undefined,
  drawers: readonly T[],
): T[] => drawers.filter((drawer) => isDrawerOpen(drawer) && !isInUse(restaurant, drawer))

function isInUse(restaurant: RestaurantSwitches | null | undefined, { counter_name }: Drawer): boolean {
  const hasCounters = isMultipleCashierEnabled(restaurant)
  if (!hasCounters || !counter_name) return !hasCounters && !counter_name
  const counters = restaurant?.receipt_printers
  const isHere = (counter: BillingCounter) => counter.status === 1 && counter.counter_name === counter_name
  return !counters || counters.some((counter) => isHere(counter) && counter.device_ids?.length)
}

/** The app itself doesn't call this: a copy of the staff account, free to be changed. */
export function getStaffDataWithId<Account extends { readonly user_id?: Id }>(
  accounts: List<Account>,
  userId: Id,
): Account | null {
  const account = accounts?.find((candidate) => isSameId(candidate.user_id, userId))
  return account ? structuredClone(account) : null
}

export const findRestaurantDeviceObjUsingUniqueId = <Device extends { readonly uid?: Id; readonly restaurant_id?: Id }>(
  devices: List<Device>,
  uniqueId: Id,
): Device | undefined => devices?.find((device) => device.uid && device.restaurant_id && isSameId(device.uid, uniqueId))

const availableStatuses: unknown[] = [1, 6, 8]

export function isSubCategoryAvailable(
  subCategories: List<{ readonly id?: Id; readonly status?: number | null }>,
  id: Id,
): boolean {
  const subCategory = subCategories?.find((candidate) => isSameId(candidate.id, id))
  return availableStatuses.includes(subCategory?.status)
}
