/*
 * Turns the dishes of an order into records for the kitchen's printers. Dishes are first chosen,
 * then routed to counters and cut into pieces; pieces that aren't labels are gathered into
 * dockets. From these come the ordinary slips, single prints of certain dishes and, if wanted,
 * master lists, and all of them are laid out together at the end. Slips stay unformatted until
 * then, because the later steps still need their lines.
 */
import { isDeclined } from '../../common/orderStatus'
import { KeyName, PrintType } from '../constants'
import type { SlipRecord } from '../oldRecord'
import { getPrintLanguage, getSettingVal, type SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { localize } from '../texts/localize'
import { counterSlips, type CounterSlip } from './counterSlip'
import { askedForAs, docketsOf, portionsOf, type Docket, type DocketHead, type DocketLine } from './docket'
import { formatCounterObj } from './docketFormats'
import { convertCounterObj } from './docketLayout'
import { docketPieces } from './docketPieces'
import { separateStickerPrinterObjects } from './labels'
import type { PrinterMappings } from './printerMappings'
import { countersAtWork, countersOf, getItemsList } from './routing'

/**
 * The conditions add up: a dish must meet all that are given.
 */
interface Choice {
  /** Dishes of this batch only. */
  readonly batch?: number
  /** These alone. */
  readonly dishes?: readonly (string | null | undefined)[]
  /** All that this counter prepares, and what its dishes send elsewhere. */
  readonly counterId?: string
  /** So many units of a dish whose docket the kitchen has. */
  readonly more?: number
}

/** What the kitchen cooks from: a docket for each batch at each counter, and labels. */
export function generateCounterReceipt(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  mappings: PrinterMappings,
  { batch, dishes, counterId, more }: Choice = {},
): SlipRecord[] {
  const ordered = (order.items ?? []).filter((item) => !isDeclined(item))
  // Batch 0 or undefined means every batch, and a dish without a number belongs to batch 1. An
  // empty `dishes` list, however, chooses nothing.
  const chosen = ordered.filter(
    ({ itr, order_item_id }) => (!batch || (itr ?? 1) === batch) && (!dishes || dishes.includes(order_item_id)),
  )
  // The quantity is replaced, not increased: with 2 ordered and `more` at 1, the docket says 1.
  const items = more ? chosen.map((item) => ({ ...item, item_quantity: more })) : chosen
  const routed = getItemsList(items, restaurant, mappings, more ? countersAtWork : countersOf)
  const kitchen = { restaurant, mappings }
  const isChosen = (head: DocketHead) => !counterId || askedForAs(head) === counterId
  // Looks at both the counter a dish was routed to and the one its piece ends up at. If a dish of
  // "hot" sends a piece to "cold", asking for "hot" gives both, asking for "cold" that piece
  // alone.
  const pieces = routed.flatMap((copy) =>
    docketPieces(copy, kitchen).filter(({ head }) => isChosen(copy.counter) || isChosen(head)),
  )
  const dockets = docketsOf(pieces.filter(({ head }) => !head.label))

  const slipOf = counterSlips(order, restaurant)
  const slips = [
    ...pieces.flatMap((piece) => separateStickerPrinterObjects(piece, order, restaurant)),
    ...formatCounterObj(withCustomPrints(dockets, slipOf, restaurant), PrintType.COUNTER_DOCKET, restaurant),
    ...masterCounterLists(dockets, slipOf, restaurant),
  ]
  return slips.map((slip) => ({
    ...convertCounterObj(slip, restaurant, order.order_type),
    counter_id: slip.counter_id,
    ...(slip.headline && { headline: slip.headline }),
    dishes: [...new Set(slip.items.map(({ dish }) => dish ?? ''))],
  }))
}

type SlipMaker = ReturnType<typeof counterSlips>

/** Some dishes leave their docket and print one by one, several times if the restaurant wants that. */
function withCustomPrints(dockets: readonly Docket[], slipOf: SlipMaker, restaurant: SlipRestaurant): CounterSlip[] {
  const counts = new Map(restaurant.custom_print?.map(({ item_id, count }) => [item_id, count ?? 0]))
  // Unlisted dishes, missing ids and negative counts all give 0, which leaves the line on its
  // shared docket.
  const countOf = ({ item_id }: DocketLine) => Math.max(0, (item_id && counts.get(item_id)) || 0)

  const shared = dockets.map((docket) => {
    const lines = docket.lines.filter((line) => !countOf(line))
    return slipOf(docket, lines)
  })
  // Runs from the last docket and line to the first. A line of three portions with a count of 2
  // makes six slips.
  const single = dockets.toReversed().flatMap((docket) =>
    docket.lines
      .filter(countOf)
      .toReversed()
      .flatMap((line) =>
        portionsOf(line, '1').flatMap((portion) =>
          Array.from({ length: countOf(line) }, () => slipOf(docket, [portion])),
        ),
      ),
  )
  // A docket whose dishes all print singly would be blank, so it is dropped.
  return [...shared.filter(({ items }) => items.length), ...single]
}

/** Where dockets are reshaped or split, each counter can also have its whole list on one slip. */
function masterCounterLists(dockets: readonly Docket[], slipOf: SlipMaker, restaurant: SlipRestaurant): CounterSlip[] {
  const isReshaped = getSettingVal(restaurant, 'format_code') || getSettingVal(restaurant, 'separate_docket')
  if (!isReshaped || !getSettingVal(restaurant, 'master_counter_itr_list')) return []
  const laterBatchNote =
    getSettingVal(restaurant, 'custom_counter_note') ||
    localize(KeyName.MASTER_COUNTER_TEXT, getPrintLanguage(restaurant))
  // Uses whole dockets, so dishes that print singly are listed too. Only the name and note change;
  // printer and counter stay those of the docket.
  return dockets.map((docket) => {
    const slip = slipOf(docket)
    const note = docket.itr > 1 ? [...slip.note, laterBatchNote] : slip.note
    return { ...slip, counter_name: 'MASTER COUNTER LIST', note }
  })
}
