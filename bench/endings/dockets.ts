import { printerNames } from '../../backend/sample/house'
import { isDeclined, ItemStatus } from '../../src/common/orderStatus'
import type { Order } from '../../src/database/schema'
import { house } from '../atDesk'

/** A kitchen docket, told by its order's invoice number, its printer and what it is for. */
export interface Docket {
  invoice: string
  printer: string
  /** With the codes of its dishes, by which an order's rounds are told apart. */
  cause: string
}

type Dish = Pick<Order['items'][number], 'item_code'>

/** What the kitchen must have heard of an order, by the order's record. */
export function docketsDue(order: Order): Docket[] {
  const { items, void_items, analytics, table_no } = order
  const accepted = [...items, ...void_items].filter((dish) => dish.item_status !== ItemStatus.New && !isDeclined(dish))
  const rounds = [...new Set(accepted.map(({ itr }) => itr))]
  const tables = [...(analytics?.old_tables ?? []).map((old) => old.table_no), table_no]
  const causes: [string, Dish[]][] = [
    ...rounds.map((round): [string, Dish[]] => ['cook', accepted.filter(({ itr }) => itr === round)]),
    ...void_items.map((dish): [string, Dish[]] => ['void', [dish]]),
    ['decline', items.filter(isDeclined)],
  ]
  const moves = tables.slice(1).map((table, index) => `move ${tables[index]} to ${table}`)
  return [
    ...causes.flatMap(([cause, dishes]) =>
      printersOf(dishes).map((printer) => ({ printer, cause: `${cause} ${codesAt(printer, dishes)}` })),
    ),
    ...moves.flatMap((cause) => printersOf(accepted).map((printer) => ({ printer, cause }))),
  ].map((docket) => ({ invoice: order.order_no!, ...docket }))
}

/** Null for a slip that isn't for the kitchen. */
export function readDocket(printer: string, slip: string): Docket | null {
  const invoice = /INVOICE NO: #(\w+)/.exec(slip)?.[1]
  if (printer === printerNames[0] || !invoice) return null
  const [, from, to] = /OLD: (\S+) ----> NEW: (\S+)/.exec(slip) ?? []
  if (from) return { invoice, printer, cause: `move ${from} to ${to}` }
  const cause = /CANCELED FROM/.test(slip) ? 'void' : /DECLINED FROM/.test(slip) ? 'decline' : 'cook'
  // A line may also begin with how many of a combo's part there are.
  const codes = Array.from(slip.matchAll(/^\((\w+)\)/gm), ([, code]) => code).filter((code) => cooked.has(code))
  return { invoice, printer, cause: `${cause} ${inOrder(codes)}` }
}

const cooked = new Map(
  house.menu.sections.flatMap(({ counter, dishes }) => {
    const printer = printerNames[1 + Object.keys(house.counters).indexOf(counter)]
    return dishes.map(([code, , , more]) => [code, { printer, parts: (more?.combo ?? []).map(([part]) => part) }])
  }),
)

/** The parts of a combo also print where each of them is cooked, without a code. */
const printersOf = (dishes: Dish[]) => {
  const codes = dishes.flatMap(({ item_code }) => [item_code!, ...cooked.get(item_code!)!.parts])
  return [...new Set(codes.map((code) => cooked.get(code)!.printer))]
}

const codesAt = (printer: string, dishes: Dish[]) =>
  inOrder(dishes.map(({ item_code }) => item_code!).filter((code) => cooked.get(code)!.printer === printer))

const inOrder = (codes: string[]) => [...new Set(codes)].sort().join(' ')
