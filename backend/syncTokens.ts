import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Pool } from 'pg'
import type { Account } from './accounts'

/** What the sync service knows of a device: whose data it may see. */
export interface Identity {
  restaurant_id: string
  user_id: string
  hq_id: string
}

export const syncTokenTables = `
  create table if not exists signing_keys (name text primary key, key bytea not null);`

/**
 * The signed token (JWT, HS256) with which a device opens its sync connection. A counter stays logged in for years,
 * so the token doesn't run out; it ends with the account.
 */
export async function issueSyncToken(pool: Pool, { restaurant_id, user_id, hq_id }: Account): Promise<string> {
  const claims = { restaurant_id, user_id, hq_id, sub: user_id, iat: Math.floor(Date.now() / 1000) }
  const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
  return `${content}.${sign(content, await signingKey(pool)).toString('base64url')}`
}

/** Whose device it is; null when the token isn't ours or its account has ended. */
export async function identify(pool: Pool, token: string): Promise<Identity | null> {
  const [header, claims, signature, ...rest] = token.split('.')
  if (!signature || rest.length > 0) return null
  const given = Buffer.from(signature, 'base64url')
  const expected = sign(`${header}.${claims}`, await signingKey(pool))
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null

  const { restaurant_id, user_id, hq_id } = JSON.parse(Buffer.from(claims, 'base64url').toString()) as Identity
  const { rowCount } = await pool.query(
    'select 1 from accounts where user_id = $1 and restaurant_id = $2 and hq_id = $3 and active',
    [user_id, restaurant_id, hq_id],
  )
  return rowCount ? { restaurant_id, user_id, hq_id } : null
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')
const sign = (content: string, key: Buffer) => createHmac('sha256', key).update(content).digest()

/** Made once and kept in the database, so that every process of the back end signs and checks alike. */
async function signingKey(pool: Pool): Promise<Buffer> {
  const find = () => pool.query(`select key from signing_keys where name = 'sync'`)
  const { rows } = await find()
  if (rows.length > 0) return rows[0].key
  await pool.query(`insert into signing_keys values ('sync', $1) on conflict do nothing`, [randomBytes(32)])
  return (await find()).rows[0].key
}
