import type { Pool } from 'pg'
import { kitchen_counter, type Order } from '../../src/database/schema'
import { readAsServer } from '../sync'
import { composeDockets } from './composeDockets'
import { addPrintEvent } from './printEvents'

/**
 * Keeps the kitchen dockets of a round that no till accepted as print events. The server reaches no printer: devices ask
 * for the events of theirs (`src/print/printEvents.ts`), and one of them prints each. A round that a till accepts never
 * comes here, as that till composes and prints its dockets itself.
 */
export async function printDockets(pool: Pool, order: Order, itr: number): Promise<void> {
  const counters = await readAsServer(pool, order.restaurant_id!, kitchen_counter)
  for (const slip of await composeDockets(pool, order, itr)) {
    const printer_id = slip.ptr_id ?? 'master'
    await addPrintEvent(pool, {
      restaurant_id: order.restaurant_id!,
      printer_id,
      counter_name: counters.find((each) => each.kitchen_counter_id === printer_id)?.counter_name ?? printer_id,
      order_id: order.order_id!,
      order_seq: order.order_seq!,
      order_name: order.name ?? '',
      order_created_at: order.created_at!,
      itr,
      print_data: [slip],
    })
  }
}
