/*
 * Books a charge as a share on each covered line and as a whole on the bill. No price changes
 * here, so one charge can't affect the next.
 */
import { effectiveTotal, type ItemInfoDtoImpl } from '../items'
import type { ChargeDescriptor } from './descriptors'
import { amountOf, coveredItems, shareOf } from './shares'

/** In Malaysia every charge is taken on the dishes alone. */
export function applyChargesOnItems(info: ItemInfoDtoImpl, charge: ChargeDescriptor): void {
  const items = coveredItems(info, charge)
  const base = effectiveTotal(items)
  for (const item of items) item.itemCharges.push({ id: charge.id, value: shareOf(info, charge, item, base) })
  // Dishes that cost nothing bring no charge, not even a fixed one.
  if (base > 0) info.charges.push({ id: charge.id, name: charge.name, value: amountOf(info, charge, items, base) })
}
