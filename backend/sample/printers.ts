/*
 * Remembers in a small table at which port the virtual printers began, and rewrites their
 * addresses in the restaurant's records when that port changes. `movePrinters` needs the old port,
 * so read it before `keepPrinterPort` replaces it.
 */
import type { Pool } from 'pg'
import { kitchen_counter, rd, sub_category } from '../../src/database/schema'
import type { Editor } from '../sync'
import { printerAddress, printerNames } from './house'

const usualPort = 9101

export const printerTable = 'create table if not exists sample_printers (first_port int not null)'

/** Where the virtual printers were at the last start. */
export async function lastPrinterPort(pool: Pool): Promise<number> {
  const { rows } = await pool.query('select first_port from sample_printers')
  return rows[0]?.first_port ?? usualPort
}

export async function keepPrinterPort(pool: Pool, port: number): Promise<void> {
  // Deleting and inserting in one statement keeps a single row in the table and never leaves it
  // empty halfway.
  await pool.query('with last as (delete from sample_printers) insert into sample_printers values ($1)', [port])
}

/** The virtual printers stand at other ports than before: the restaurant's records follow them. */
export function movePrinters(edit: Editor, from: number, to: number): void {
  if (from === to) return
  // Old addresses map straight to new ones and each field is looked up once, so overlapping port
  // ranges can't move a printer twice.
  const moves = new Map(printerNames.map((_, index) => [printerAddress(from, index), printerAddress(to, index)]))
  for (const type of [rd, kitchen_counter, sub_category])
    for (const record of edit.objects(type)) replace(record, moves)
}

function replace(record: object, moves: ReadonlyMap<unknown, string>): void {
  for (const [field, value] of Object.entries(record)) {
    if (moves.has(value)) Object.assign(record, { [field]: moves.get(value) })
    else if (typeof value === 'object' && value !== null) replace(value, moves)
  }
}
