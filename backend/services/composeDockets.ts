/*
 * Composes the kitchen dockets of one round with the same slip code that the app uses. It reads
 * the restaurant, counters, dishes and subcategories, derives from them which printer gets what,
 * and passes these maps on with the order.
 */
import type { Pool } from 'pg'
import { kitchen_counter, menu_items, rd, sub_category, type Order } from '../../src/database/schema'
import { createPrinterMappingsHelper, generatePrintData } from '../../src/slips'
import type { PrintDataRecord } from '../../src/slips/printRecord'
import { readAsServer } from '../sync'

const acceptedBatch = 4

/** The kitchen's dockets of a round, as its order stands now. */
export async function composeDockets(pool: Pool, order: Order, itr: number): Promise<PrintDataRecord[]> {
  // Binds each read to the order's restaurant, so the order must carry a `restaurant_id`.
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
  return generatePrintData(
    [order],
    restaurant,
    acceptedBatch,
    itr,
    kitchenCounterMap,
    itemPrinterMap,
    subcategoryPrinterMap,
  ) as PrintDataRecord[]
}
