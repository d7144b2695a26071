import type { Pool } from 'pg'
import { kitchen_counter, menu_items, rd, sub_category, type Order } from '../../src/database/schema'
import { createPrinterMappingsHelper, generatePrintData } from '../../src/slips'
import type { PrintDataRecord } from '../../src/slips/printRecord'
import { readAsServer } from '../sync'
import { addPrintEvent } from './printEvents'

const acceptedBatch = 4

/**
 * Composes the kitchen dockets of a round that no till accepted, and keeps them as print events. The server reaches
 * no printer: devices ask for the events of theirs (`src/print/printEvents.ts`), and one of them prints each.
 * A round that a till accepts never comes here, as that till composes and prints its dockets itself.
 */
export async function printDockets(pool: Pool, order: Order, itr: number): Promise<void> {
  const read = <T extends Parameters<typeof readAsServer>[2]>(type: T) => readAsServer(pool, order.restaurant_id!, type)
  const [[restaurant], counters, dishes, subCategories] = await Promise.all([
    read(rd),
    read(kitchen_counter),
    read(menu_items),
    read(sub_category),
  ])
  const { kitchenCounterMap, itemPrinterMap, subcategoryPrinterMap } = createPrinterMappingsHelper(
    counters,
    dishes,
    subCategories,
  )
  const slips = generatePrintData(
    [order],
    restaurant,
    acceptedBatch,
    itr,
    kitchenCounterMap,
    itemPrinterMap,
    subcategoryPrinterMap,
  ) as PrintDataRecord[]
  for (const slip of slips) {
    const printer_id = slip.ptr_id ?? 'master'
    await addPrintEvent(pool, {
      restaurant_id: order.restaurant_id!,
      printer_id,
      counter_name: kitchenCounterMap.get(printer_id)?.counter_name ?? printer_id,
      order_id: order.order_id!,
      order_seq: order.order_seq!,
      order_name: order.name ?? '',
      order_created_at: order.created_at!,
      itr,
      print_data: [slip],
    })
  }
}
