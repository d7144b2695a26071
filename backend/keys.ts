import { createHash } from 'node:crypto'
import type { Pool } from 'pg'
import { Config } from '../src/common/config'

export const keyTable = 'create table if not exists keys (mark text not null)'

/**
 * Refuses a database whose PINs were stored under other keys, as when half a back-up was put back. Staff would find
 * every PIN wrong, with nothing to tell them why.
 */
export async function expectOwnKeys(pool: Pool): Promise<void> {
  const { jwtEncryptionKey, jwtEncryptionKeyIV, ENCRYPTION_SECRET } = Config
  const keys = JSON.stringify([jwtEncryptionKey, jwtEncryptionKeyIV, ENCRYPTION_SECRET])
  const mark = createHash('sha256').update(keys).digest('hex')
  await pool.query('insert into keys select $1 where not exists (select from keys)', [mark])
  const { rows } = await pool.query('select from keys where mark = $1', [mark])
  if (rows.length === 0) throw new Error(foreignKeys)
}

const foreignKeys = `The PINs in this database belong to other keys than those in the data folder.
Put back the secrets.json, and the keys in settings.json, that were saved together with the database.`
