import type { Change } from '../../src/database/engine/sync/protocol'
import * as schema from '../../src/database/schema'
import type { RecordType } from '../../src/database/schema'
import { types } from './records'

interface Rights {
  /** "any", or the values that a new record must have. */
  create?: 'any' | { [field: string]: unknown }
  change?: 'any' | readonly string[]
  delete?: 'any'
}

const openItemStatus = 7

/** What the app writes, and so all that a device may write. The rest belongs to the back office. */
const rights = new Map<RecordType, Rights>([
  [schema.oc, { create: 'any', change: 'any', delete: 'any' }],
  [schema.order_detail, { create: 'any', change: 'any' }],
  [schema.order_billing, { create: 'any', change: 'any' }],
  [schema.user_coupon, { create: 'any', change: 'any' }],
  [schema.cash_mgt, { create: 'any', change: 'any' }],
  [schema.cash_mgt_entry, { create: 'any', delete: 'any' }],
  [schema.cash_report, { create: 'any' }],
  [schema.staff_attendance, { create: 'any', change: 'any' }],
  [schema.restaurant_device, { create: 'any', change: 'any' }],
  [schema.menu_items, { create: { status: openItemStatus }, change: ['kitchen_counter_id'] }],
  [schema.rd, { change: ['last_active_time'] }],
])

export function mayWrite({ type, record, patch }: Change): boolean {
  const { create, change = [], delete: remove } = rights.get(types.get(type)!) ?? {}
  if (record) {
    if (typeof create !== 'object') return create === 'any'
    return Object.entries(create).every(([field, value]) => Reflect.get(record, field) === value)
  }
  if (!patch) return remove === 'any'
  return change === 'any' || (change.length > 0 && Object.keys(patch).every((field) => change.includes(field)))
}
