import { generatePrintData } from '../src/slips'
import { bill, order, restaurantWith } from '../src/slips/fixtures'
import { createPrinterMappingsHelper } from '../src/slips/kitchen/printerMappings'
import { median } from './median'

export const name = 'Compose the slips of an order of 40 dishes over 6 kitchen counters'

export default async function run(report: (line: string) => void): Promise<void> {
  const settings = { master_docket: 1, on_accept_new_order: 7 }
  const runs = Array.from({ length: 300 }, () => {
    const start = performance.now()
    const { kitchenCounterMap, itemPrinterMap, subcategoryPrinterMap } = createPrinterMappingsHelper(
      counters,
      menuItems,
      [],
    )
    const maps = [kitchenCounterMap, itemPrinterMap, subcategoryPrinterMap] as const
    const slips = generatePrintData([banquet], restaurantWith(settings), 4, 1, ...maps, [bill])
    if (slips.length < 8) throw new Error(`Only ${slips.length} slips`)
    return performance.now() - start
  })
  report(`dockets, master list and bill of a new batch: ${median(runs).toFixed(2)} ms`)
}

const counters = Array.from({ length: 6 }, (_, index) => ({
  kitchen_counter_id: `k${index}`,
  counter_name: `Counter ${index}`,
  printer_name: `10.0.0.${index}:9100`,
  status: 1,
}))

/** Every other dish goes to two counters. */
const menuItems = Array.from({ length: 40 }, (_, index) => {
  const shared = index % 2 ? `,k${(index + 3) % 6}` : ''
  return { id: `dish${index}`, kitchen_counter_id: `k${index % 6}${shared}` }
})

const banquet = {
  ...order,
  items: menuItems.map(({ id }, index) => ({
    ...order.items![index % 3],
    order_item_id: `line${index}`,
    item_id: id,
  })),
}
