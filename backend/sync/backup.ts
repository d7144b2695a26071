import type { Pool } from 'pg'
import type { Unit } from '../../src/database/engine/sync/protocol'
import { writerOf } from './records'
import type { Scope } from './tables'
import { takeIn } from './takeIn'

/**
 * Takes in a device's unsent writes from the database file that it uploads before it gives that database up. The file
 * has one row a line. A unit that had already reached the server isn't counted a second time.
 */
export async function takeInBackup(pool: Pool, scope: Scope, file: string): Promise<void> {
  const rows = new Map(
    file
      .split('\n')
      .filter(Boolean)
      .map((line) => JSON.parse(line) as [key: string, text: string]),
  )
  const { device } = JSON.parse(rows.get('notes')!) as { device: string }
  let units = [...rows]
    .filter(([key]) => key.startsWith('unit/'))
    .map(([, text]) => ({ ...(JSON.parse(text) as Unit), knew: {} }))
  while (units.length) {
    const outcome = await takeIn(pool, writerOf(scope, device), units)
    if ('known' in outcome) return
    units = units.filter(({ id }) => id !== outcome.refused)
  }
}
