import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { Pool } from 'pg'
import { accountOfSession, openSession, type Account } from './accounts'

/** What the sync service knows of a device: whose data it may see. */
export interface Identity {
  restaurant_id: string
  user_id: string
  hq_id: string
  session: string
}

export const syncTokenTables = `
  create table if not exists signing_keys (name text primary key, key bytea not null);`

/**
 * Logs a device in: `token` is for the services, the signed `realm_token` (JWT, HS256) for its sync connection. A
 * counter stays logged in for years, so neither runs out; both end with their session, or with the account.
 */
export async function issueTokens(pool: Pool, account: Account): Promise<{ token: string; realm_token: string }> {
  const { restaurant_id, user_id, hq_id } = account
  const { token, session } = await openSession(pool, account)
  const claims = { restaurant_id, user_id, hq_id, session, sub: user_id, iat: Math.floor(Date.now() / 1000) }
  const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
  return { token, realm_token: `${content}.${sign(content, await signingKey(pool)).toString('base64url')}` }
}

/** Whose device it is; null when the token isn't ours or has ended. */
export async function identify(pool: Pool, token: string): Promise<Identity | null> {
  const [header, claims, signature, ...rest] = token.split('.')
  if (!signature || rest.length > 0) return null
  const given = Buffer.from(signature, 'base64url')
  const expected = sign(`${header}.${claims}`, await signingKey(pool))
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return null

  const { restaurant_id, user_id, hq_id, session } = JSON.parse(Buffer.from(claims, 'base64url').toString()) as Identity
  const identity = { restaurant_id, user_id, hq_id, session }
  return (await isLoggedIn(pool, identity)) ? identity : null
}

export async function isLoggedIn(pool: Pool, { restaurant_id, hq_id, session }: Identity): Promise<boolean> {
  const account = await accountOfSession(pool, session)
  return account?.restaurant_id === restaurant_id && account.hq_id === hq_id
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
