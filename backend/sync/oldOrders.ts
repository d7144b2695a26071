/**
 * An old order may become one for staff again: a guest pays for it at last, or a till reverts it. Devices that have
 * started since don't have it. So whatever changes an old order goes out as the whole order with its bill.
 */
import type { PoolClient } from 'pg'
import type { Change, Unit } from '../../src/database/engine/sync/protocol'
import { order_billing, order_detail } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { keyOf, ownerOf, type Scope, type StoredRow } from './tables'

/** Windows begin at 05:30 of the day before, so every device has what was made in the last 18 hours. */
const onAllDevices = 18 * 3600_000

const orderTypes = [order_detail.name, order_billing.name]

/** Adds to a unit the bill of an old order that it changes, and the order of an old bill, and loads their records. */
export async function besideMates(
  client: PoolClient,
  scope: Scope,
  records: Map<string, StoredRow>,
  units: readonly Unit[],
): Promise<readonly Unit[]> {
  const owner = ownerOf(order_detail.name, scope)
  const orderIdOf = (change: Change) =>
    isOfOldOrder(change) ? (records.get(keyOf(owner, change))?.body as { order_id?: string } | null)?.order_id : null
  const orderIds = units.flatMap(({ changes }) => changes.flatMap((change) => orderIdOf(change) ?? []))
  if (!orderIds.length) return units

  const { rows } = await client.query(
    `select found.* from unnest($2::text[]) as old (order_id), lateral (
       select * from sync_records where owner = $1 and type in ('order_detail', 'order_billing')
         and body->>'order_id' = old.order_id offset 0
     ) as found`,
    [owner, [...new Set(orderIds)]],
  )
  for (const row of rows) {
    const key = keyOf(owner, row)
    if (!records.has(key)) records.set(key, { ...row, number: Number(row.number) })
  }
  return units.map((unit) => {
    const ids = unit.changes.map(orderIdOf)
    const mates = rows.filter(
      ({ id, body }) => ids.includes(body.order_id) && !unit.changes.some((change) => change.id === id),
    )
    return { ...unit, changes: [...unit.changes, ...mates.map(({ type, id }) => ({ type, id, patch: {} }))] }
  })
}

/**
 * The change as devices get it, given the record that it has led to. A device may have changed one that the server has
 * lost: it must not go on showing it alone.
 */
export function asSent(change: Change, body: object | null): Change {
  const { type, id } = change
  if (!body) return { type, id }
  if (change.record) return { ...change, record: body }
  return isOfOldOrder(change) ? { type, id, record: body } : change
}

const isOfOldOrder = ({ type, id, patch, record }: Change) =>
  (patch ?? record) && orderTypes.includes(type) && !isOnAllDevices(id)

/** An order from the future is no new one either: this computer has lost its clock. */
function isOnAllDevices(id: string): boolean {
  const now = Date.now()
  return id >= objectIdAt(now - onAllDevices) && id <= objectIdAt(now + 3600_000)
}
