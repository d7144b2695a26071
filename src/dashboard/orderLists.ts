import type { Prepayment } from '../common/forStaff'
import type { Bill, Order } from '../database/schema'
import { compareEntries, placeOnDesk, type OrderListEntry } from './placing'

export type { OrderListEntry }
export type Tab = 'running' | 'unpaidRunning' | 'paidRunning' | 'scheduled' | 'past'
export type OrderLists = Readonly<Record<Tab, OrderListEntry[]>>

/**
 * The orders of the day, dealt out to the tabs. Merely reading two thousand records takes a tablet longer than a frame,
 * so only those that changed are looked at; a list that none of them touches stays the same array.
 */
export class OrderBook {
  readonly orders = new ByOrderId<Order>()
  readonly bills = new ByOrderId<Bill>()
  lists: OrderLists = { running: [], unpaidRunning: [], paidRunning: [], scheduled: [], past: [] }
  private readonly entries = new Map<string, OrderListEntry>()
  private prepayment: Prepayment | null = null

  /** Brings the lists in line with these records. An order without its bill is on none. */
  sortOrderList(orders: readonly Order[], bills: readonly Bill[], prepayment: Prepayment): void {
    const changed = [...this.orders.follow(orders), ...this.bills.follow(bills)]
    const hasSameRules =
      prepayment.enable_prepaid_order === this.prepayment?.enable_prepaid_order &&
      prepayment.prepaid_order === this.prepayment.prepaid_order
    this.prepayment = prepayment
    if (!hasSameRules) changed.push(...this.orders.ids())
    if (changed.length) this.place(new Set(changed), prepayment)
  }

  private place(orderIds: ReadonlySet<string>, prepayment: Prepayment): void {
    const lists = { ...this.lists }
    const touched = new Set<Tab>()
    const listOf = ({ list }: OrderListEntry) => {
      if (!touched.has(list)) lists[list] = [...lists[list]]
      touched.add(list)
      return lists[list]
    }
    for (const id of orderIds) {
      const [order, bill, before] = [this.orders.get(id), this.bills.get(id), this.entries.get(id)]
      const entry = order && bill && placeOnDesk(order, bill, prepayment)
      if (before) listOf(before).splice(lists[before.list].indexOf(before), 1)
      this.entries.delete(id)
      if (!entry) continue
      insert(listOf(entry), entry)
      this.entries.set(id, entry)
    }
    if (touched.has('running')) {
      lists.unpaidRunning = lists.running.filter(({ isPaid }) => !isPaid)
      lists.paidRunning = lists.running.filter(({ isPaid }) => isPaid)
    }
    this.lists = lists
  }
}

function insert(sorted: OrderListEntry[], entry: OrderListEntry): void {
  let [from, to] = [0, sorted.length]
  while (from < to) {
    const half = (from + to) >>> 1
    if (compareEntries(sorted[half], entry) < 0) from = half + 1
    else to = half
  }
  sorted.splice(from, 0, entry)
}

/** An index that follows a list of frozen records, in which a changed record is a new object. */
class ByOrderId<R extends { order_id: string | null }> {
  private list: readonly R[] = []
  private readonly records = new Map<string, R>()

  get(orderId: string | null): R | null {
    return this.records.get(orderId ?? '') ?? null
  }

  ids(): Iterable<string> {
    return this.records.keys()
  }

  /** Takes the list as it is now, and answers whose records came, went or changed. */
  follow(list: readonly R[]): string[] {
    if (list === this.list) return []
    const [gone, come] = difference(this.list, list)
    this.list = list
    for (const record of gone) if (this.get(record.order_id) === record) this.records.delete(record.order_id!)
    for (const record of come) {
      if (record.order_id && !this.get(record.order_id)) this.records.set(record.order_id, record)
    }
    return [...gone, ...come].flatMap(({ order_id }) => order_id ?? [])
  }
}

/** What only the first list holds, and what only the second. Their common head and tail are passed over quickly. */
function difference<R>(before: readonly R[], after: readonly R[]): [gone: R[], come: R[]] {
  // Copying a frozen array is quick; reading it element by element is not.
  const [one, other] = [[...before], [...after]]
  const shorter = Math.min(one.length, other.length)
  let head = 0
  while (head < shorter && one[head] === other[head]) head++
  let tail = 0
  while (head + tail < shorter && one[one.length - 1 - tail] === other[other.length - 1 - tail]) tail++
  const [old, fresh] = [one, other].map((list) => new Set(list.slice(head, list.length - tail)))
  return [[...old].filter((record) => !fresh.has(record)), [...fresh].filter((record) => !old.has(record))]
}
