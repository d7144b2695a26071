import { attempt } from '../attempt'
import type { OrderRecord } from '../slipInputs'
import { createPrinterMappingsHelper } from './printerMappings'

/** The kitchen counters that a batch of an order goes to. */
export interface BatchCounters {
  itr: number
  data: { counter_name: string; counter_id: string }[]
}

export type OrderPrintPopUpResponse = BatchCounters[]

type Mapped = Parameters<typeof createPrinterMappingsHelper>

/** Which counters prepare each batch, so that staff can look at their printers and print a docket again. */
export function generateOrderPrintPopUpResponse(
  items: NonNullable<OrderRecord['items']>,
  kitchenCounters: Mapped[0],
  menuItems: Mapped[1],
  subcategories: Mapped[2],
): OrderPrintPopUpResponse {
  return attempt(() => {
    const mappings = createPrinterMappingsHelper(kitchenCounters, menuItems, subcategories)
    const countersAmong = (ids: Iterable<unknown> = []) => {
      const known = new Set(ids)
      return kitchenCounters.filter(({ kitchen_counter_id }) => known.has(kitchen_counter_id))
    }
    const batches = new Map<number, Map<string, string>>()
    for (const { itr, item_id, subcategory_id } of items) {
      const own = mappings.itemPrinterMap.get(item_id ?? '')
      const shared = mappings.subcategoryPrinterMap.get(subcategory_id ?? '')
      // As on the dockets, the sub-category's counters don't step in for a dish's own that are gone.
      const counters = countersAmong(own?.keys() ?? shared?.map(({ kitchen_counter_id }) => kitchen_counter_id))
      const idsByName = batches.get(itr ?? 1) ?? new Map<string, string>()
      batches.set(itr ?? 1, idsByName)
      for (const { counter_name, kitchen_counter_id } of counters.length ? counters : [unmapped]) {
        const name = counter_name ?? ''
        if (!idsByName.has(name)) idsByName.set(name, kitchen_counter_id ?? '')
      }
    }
    return Array.from(batches, ([itr, idsByName]) => ({
      itr,
      data: Array.from(idsByName, ([counter_name, counter_id]) => ({ counter_name, counter_id })),
    })).sort((one, other) => one.itr - other.itr)
  }, [])
}

const unmapped = { counter_name: 'Unmapped Items', kitchen_counter_id: 'default' }
