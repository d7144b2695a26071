/*
 * Decides which slips come out for each kind of print and in what order. generatePrintData looks a
 * composing function up by print type and hands it one PrintJob; an unlisted type finds none and
 * prints nothing. Kinds that depend on the restaurant's settings read a bit mask, and each bit
 * that is set adds its slips to the returned array, whose order is the print order. The exported
 * questions about the kitchen read the same masks, so their answers follow the same settings as
 * the printing. No state is kept here between calls.
 */
import { isDeclined, ItemStatus } from '../common/orderStatus'
import { getIsPaid } from './amounts'
import { generateBillReceipt } from './bills/bill'
import { PrintType, SlipBit } from './constants'
import { generateCounterReceipt } from './kitchen/counterReceipt'
import { generateDeclineMasterReceipt, generateVoidMasterReceipt } from './kitchen/masterDockets'
import { generateMasterOrderReceipt, type MasterListOptions } from './kitchen/masterList'
import type { PrinterMappings } from './kitchen/printerMappings'
import { generateTableTransfers } from './kitchen/tableTransfer'
import { generateVoidAndCancelCounterReceipt } from './kitchen/voidDockets'
import type { SlipRecord } from './oldRecord'
import { getSettingVal, type SlipRestaurant } from './printSettings'
import type { SlipBill, SlipOrder } from './slipInputs'

/**
 * Carries the printer mappings as its own fields, so the composing functions can pass the whole
 * job on where the docket generators expect the mappings.
 */
export interface PrintJob extends PrinterMappings {
  readonly order: SlipOrder
  readonly bill?: SlipBill
  readonly restaurant: SlipRestaurant
  readonly batch?: number | null
  /** Those of the batch that were accepted with it; all of them unless it is said. */
  readonly dishes?: readonly (string | null)[]
  readonly counterId: string
  /** The dish that was voided or put back, and how many units of it. */
  readonly orderItemId: string
  readonly quantity: number
  /**
   * When true, order and bill already hold one guest's share, and the plain bill leaves showPayQr
   * false.
   */
  readonly isGuestBill: boolean
  readonly deviceIdentifier: string
  readonly userAppBaseUrl: string
}

type Compose = (job: PrintJob) => SlipRecord[]

/** The slips of each kind of print, in the order in which they come out. */
export const slipsByPrintType: ReadonlyMap<number | undefined, Compose> = new Map<number, Compose>([
  [PrintType.COUNTER_DOCKET, counterDocket],
  [PrintType.BILL, (job) => billOf(job, !job.isGuestBill)],
  [PrintType.BILL_AND_DOCKETS, (job) => [...billOf(job), ...generateCounterReceipt(job.order, job.restaurant, job)]],
  [PrintType.VOID, voidSlips],
  [PrintType.ACCEPTED_BATCH, acceptedBatch],
  [PrintType.DECLINE, declineSlips],
  [PrintType.TABLE_CHANGE, tableChange],
  [PrintType.MASTER_LIST, (job) => masterListOf(job, { deviceIdentifier: job.deviceIdentifier })],
  [PrintType.PREPAID_BILL, prepaidBill],
  [PrintType.PUT_BACK, putBackSlips],
])

function counterDocket(job: PrintJob): SlipRecord[] {
  const { order, restaurant, batch, counterId } = job
  // Both are needed: a batch of null or 0, or an empty counterId, gives no docket.
  return batch && counterId ? generateCounterReceipt(order, restaurant, job, { batch, counterId }) : []
}

function acceptedBatch(job: PrintJob): SlipRecord[] {
  const { order, batch, dishes, restaurant } = job
  // A prepaid counter order gets nothing on acceptance until it is paid; prepaidBill brings its
  // dockets then.
  if (!batch || checkPosPaidOrders(job)) return []
  const isDue = bitsOf(acceptSetting(restaurant, batch))
  return [
    ...(isDue(SlipBit.DOCKETS) ? generateCounterReceipt(order, restaurant, job, { batch, dishes }) : []),
    ...(isDue(SlipBit.MASTER_LIST) ? updatedList(job, batch) : []),
    ...(isDue(SlipBit.BILL) ? billOf(job, true) : []),
  ]
}

function prepaidBill(job: PrintJob): SlipRecord[] {
  const { order, batch, restaurant } = job
  if (!batch || checkPosPaidOrders(job)) return []
  // Past this line the order is a paid prepaid one whose dockets were held back at acceptance.
  // Other orders need only the bill.
  if (!isPosOrder(order) || !restaurant.settings?.global?.is_pos_prepaid_enabled) return billOf(job)
  // The last item in the list sets the round: with batch 1 and a last item of itr 3, the settings,
  // dockets and list below all go by 3.
  const latest = order.items?.at(-1)?.itr ?? batch
  const isDue = bitsOf(acceptSetting(restaurant, latest))
  // Paid dishes have to be cooked, even where acceptance prints nothing.
  const isCooked = isDue(SlipBit.DOCKETS) || (!acceptSetting(restaurant, 1) && !acceptSetting(restaurant, 2))
  return [
    ...billOf(job),
    ...(isCooked ? generateCounterReceipt(order, restaurant, job, { batch: latest }) : []),
    ...(isDue(SlipBit.MASTER_LIST) ? updatedList(job, latest) : []),
  ]
}

function voidSlips(job: PrintJob): SlipRecord[] {
  const { order, restaurant, orderItemId, quantity } = job
  const voided = order.void_items?.find(({ order_item_id }) => order_item_id === orderItemId)
  // The cap keeps the docket within what was voided: with 3 units on the entry, a quantity of 1
  // prints 1 and a quantity of 5 prints 3. The entry is copied, so the order keeps its own count.
  if (!voided || quantity <= 0 || checkPosPaidOrders(job)) return []
  // The entry counts all units voided so far.
  const dish = { ...voided, item_quantity: Math.min(quantity, voided.item_quantity ?? 0) }
  // Takes the entry's status and itr, since the setting depends on how far the dish had come.
  const isDue = bitsOf(voidSetting(restaurant, voided))
  const list = isDue(SlipBit.MASTER_LIST) ? masterListOf(job) : []
  // Follows the list: without a printed master list there is no void master docket, even if its
  // own bit is set.
  const hasMaster = list.length > 0 && isDue(SlipBit.MASTER_DOCKET)
  return [
    ...(isDue(SlipBit.DOCKETS)
      ? generateVoidAndCancelCounterReceipt(order, [dish], PrintType.VOID, restaurant, job)
      : []),
    ...list,
    ...(hasMaster ? [generateVoidMasterReceipt(order, restaurant, dish)] : []),
  ]
}

/** Whoever has read that a dish is off must read that it is wanted again. */
function putBackSlips(job: PrintJob): SlipRecord[] {
  // Looks among the order's current items, not its void entries, because the dish is wanted again.
  const { order, restaurant, orderItemId, quantity } = job
  const dish = order.items?.find(({ order_item_id }) => order_item_id === orderItemId)
  if (!dish || quantity <= 0 || checkPosPaidOrders(job)) return []
  // Same setting as for a void in the kitchen, so the notice of return goes where the notice of
  // the void went.
  const isDue = bitsOf(getSettingVal(restaurant, 'on_void_accepted'))
  return [
    ...(isDue(SlipBit.DOCKETS)
      ? generateCounterReceipt(order, restaurant, job, { dishes: [orderItemId], more: quantity })
      : []),
    ...(isDue(SlipBit.MASTER_LIST) ? masterListOf(job, { typeText: 'Order Updated' }) : []),
  ]
}

function declineSlips(job: PrintJob): SlipRecord[] {
  const { order, batch, restaurant } = job
  // An item without an itr counts as batch 1, so a decline of batch 2 leaves it out.
  const dishes = (order.items ?? []).filter((item) => isDeclined(item) && (item.itr ?? 1) === batch)
  if (!batch || !dishes.length) return []
  const isDue = bitsOf(getSettingVal(restaurant, 'on_decline'))
  // Unlike the void master docket, this one doesn't need the list bit, only its own bit and
  // master_docket above 0.
  const hasMaster = isDue(SlipBit.MASTER_DOCKET) && getSettingVal(restaurant, 'master_docket') > 0
  return [
    ...(isDue(SlipBit.DOCKETS)
      ? generateVoidAndCancelCounterReceipt(order, dishes, PrintType.DECLINE, restaurant, job)
      : []),
    ...(hasMaster ? [generateDeclineMasterReceipt(order, restaurant, dishes, batch)] : []),
  ]
}

function tableChange(job: PrintJob): SlipRecord[] {
  const { order, restaurant, batch } = job
  // Payment isn't checked here, so an unpaid prepaid order still reports its new table.
  const isDue = bitsOf(getSettingVal(restaurant, 'on_table_change'))
  return [
    ...(isDue(SlipBit.DOCKETS) ? generateTableTransfers(order, restaurant, job) : []),
    ...(isDue(SlipBit.MASTER_LIST) ? masterListOf(job, { round: batch, typeText: 'Table Changed' }) : []),
    ...(isDue(SlipBit.BILL) ? billOf(job) : []),
  ]
}

/** An order whose bill is still on its way gets its other slips all the same. */
function billOf(job: PrintJob, showPayQr = false): SlipRecord[] {
  const { order, restaurant, bill, deviceIdentifier, userAppBaseUrl } = job
  // A bill without fees counts as not there yet, and yields an empty array that callers can
  // spread.
  if (!bill?.fees) return []
  return [generateBillReceipt(order, restaurant, bill, false, deviceIdentifier, userAppBaseUrl, showPayQr)]
}

function masterListOf({ order, restaurant }: PrintJob, options?: MasterListOptions): SlipRecord[] {
  // The master_docket setting overrules the bits: at 0 no list comes out, whatever the mask says.
  const isOn = getSettingVal(restaurant, 'master_docket') > 0
  return isOn ? [generateMasterOrderReceipt(order, restaurant, options)] : []
}

function updatedList(job: PrintJob, round: number): SlipRecord[] {
  // Round 1 gets an empty heading text, round 2 and later "Order Updated".
  return masterListOf(job, { round, typeText: round > 1 ? 'Order Updated' : '' })
}

function bitsOf(mask: number): (slip: SlipBit) => boolean {
  // A mask of 5 is 4 + 1, so slips with bit 4 or 1 are due and one with bit 2 is not; a mask of 0
  // makes nothing due.
  return (slip) => (mask & slip) !== 0
}

function acceptSetting(restaurant: SlipRestaurant, batch: number): number {
  // Batch 1 is the new order itself; any other number counts as a later round.
  return getSettingVal(restaurant, batch === 1 ? 'on_accept_new_order' : 'on_accept_new_itr')
}

/** Whether the kitchen gets a docket of what is accepted in this batch. */
export const printsDocketsOf = (restaurant: SlipRestaurant, batch: number | null): boolean =>
  bitsOf(acceptSetting(restaurant, batch ?? 1))(SlipBit.DOCKETS)

interface VoidedDish {
  readonly item_status?: number | null
  readonly itr?: number | null
}

/** Whether the kitchen reads of the void of a dish that it has; of another dish, by where that stood. */
export const tellsKitchenOfVoids = (restaurant: SlipRestaurant, dish: VoidedDish = inKitchen): boolean =>
  getSettingVal(restaurant, 'void_enabled') === 1 && bitsOf(voidSetting(restaurant, dish))(SlipBit.DOCKETS)

/**
 * Read as a default only when tellsKitchenOfVoids is called, so it may stand below it, but a call
 * while this module is still loading would fail.
 */
const inKitchen = { item_status: ItemStatus.Accepted }

function voidSetting(restaurant: SlipRestaurant, { item_status, itr }: VoidedDish): number {
  if (item_status === ItemStatus.New) {
    // A new dish without an itr falls under on_void_new_itr, as only an itr of exactly 1 counts as
    // the first round.
    return getSettingVal(restaurant, itr === 1 ? 'on_void_unaccepted' : 'on_void_new_itr')
  }
  const isInKitchen = [ItemStatus.Accepted, ItemStatus.Preparing, ItemStatus.Prepared].some((is) => is === item_status)
  // Any other status, or none, gives 0, so no slip is due for the void.
  return isInKitchen ? getSettingVal(restaurant, 'on_void_accepted') : 0
}

/** Whether the kitchen has to wait until the guest has paid at the counter. */
function checkPosPaidOrders({ order, bill, restaurant }: PrintJob): boolean {
  // All three must hold; the bill is looked at only for prepaid counter orders, and a result of 3
  // or more releases the slips.
  return !!restaurant.settings?.global?.is_pos_prepaid_enabled && isPosOrder(order) && getIsPaid(bill) < 3
}

function isPosOrder({ order_by }: SlipOrder): boolean {
  return order_by === 'MM' || order_by === 'mPOS'
}
