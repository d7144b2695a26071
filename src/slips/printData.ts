import { Config } from '../common/config'
import { generateBillReceipt } from './bills/bill'
import { convertReceiptObj } from './bills/billLayout'
import { guestShare } from './bills/guestShare'
import { mergeReceiptData } from './bills/mergeBills'
import { PrintType } from './constants'
import type { PrinterMappings } from './kitchen/printerMappings'
import type { SlipRecord } from './oldRecord'
import { slipsByPrintType, type PrintJob } from './printKinds'
import type { SlipRestaurant } from './printSettings'
import type { OrderRecord, SlipBill, SlipOrder, SlipStaff } from './slipInputs'
import { getAllergicItemsList } from './texts/itemTexts'

/**
 * All slips of one print request, each for its printer; none when nothing is due. Fails if one can't be composed.
 * Other parts of the product call it too, and rely on the order of its arguments.
 */
export function generatePrintData(
  orders: readonly OrderRecord[],
  restaurant: SlipRestaurant,
  printType: number | undefined,
  batch?: number | null,
  kitchenCounterMap: PrinterMappings['kitchenCounterMap'] = new Map(),
  itemPrinterMap: PrinterMappings['itemPrinterMap'] = new Map(),
  subcategoryPrinterMap: PrinterMappings['subcategoryPrinterMap'] = new Map(),
  bills: readonly SlipBill[] = [],
  counterId = '',
  quantity = 0,
  orderItemId = '',
  userName: string | null = 'Restaurant Manager',
  logoPrefix = '',
  guestId = '',
  staffDetails: SlipStaff | null = {},
  deviceIdentifier = '',
  userAppBaseUrl = Config.baseUrlUserApp,
  dishes?: PrintJob['dishes'],
): SlipRecord[] {
  const house = withLogoAddress(restaurant, logoPrefix)
  const [sound, soundBills] = [orders.map(withoutGaps), bills.map(withoutGaps)]
  if (sound.length !== 1) {
    return printType === PrintType.BILL && sound.length ? [mergedBill(sound, house, soundBills, deviceIdentifier)] : []
  }
  const sname = staffDetails ? staffDetails.user_name : userName
  const whole = { order: { ...withAllergyTexts(sound[0]), sname }, bill: soundBills[0] }
  // Whoever pays a share meanwhile must not keep the kitchen from its dockets.
  const isGuestBill = guestId !== '' && printType === PrintType.BILL
  const printed = isGuestBill ? guestShare(whole.order, whole.bill, guestId) : whole
  const compose = slipsByPrintType.get(printType)
  if (!printed || !compose) return []
  return compose({
    ...printed,
    restaurant: house,
    batch,
    kitchenCounterMap,
    itemPrinterMap,
    subcategoryPrinterMap,
    counterId,
    quantity,
    orderItemId,
    isGuestBill,
    deviceIdentifier,
    userAppBaseUrl,
    dishes,
  })
}

/** The same without the nulls in its lists: what they stood for is gone, and the rest still has to be cooked. */
function withoutGaps<T>(value: T): T {
  if (Array.isArray(value)) return value.filter((each) => each != null).map(withoutGaps) as T
  if (value === null || typeof value !== 'object') return value
  return Object.fromEntries(Object.entries(value).map(([field, part]) => [field, withoutGaps(part)])) as T
}

function withLogoAddress(restaurant: SlipRestaurant, prefix: string): SlipRestaurant {
  const { print_logo } = restaurant
  return print_logo && prefix ? { ...restaurant, print_logo: prefix + print_logo } : restaurant
}

function withAllergyTexts(order: OrderRecord): SlipOrder {
  return { ...order, allergic_items: getAllergicItemsList(order.allergic_items) }
}

/** One bill for guests who pay several orders together. */
function mergedBill(
  orders: readonly OrderRecord[],
  restaurant: SlipRestaurant,
  bills: readonly SlipBill[],
  deviceIdentifier: string,
): SlipRecord {
  const slips = orders.map((order) => {
    const bill = bills.find(({ order_id }) => order_id === order.order_id)
    return generateBillReceipt(withAllergyTexts(order), restaurant, bill, true)
  })
  const merged = slips.reduce((first, next) => mergeReceiptData(first, next, restaurant))
  return convertReceiptObj(merged, restaurant, null, deviceIdentifier)
}
