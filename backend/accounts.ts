import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import type { Pool } from 'pg'

/** Who may log a device in. Secrets are kept as scrypt hashes, session tokens as digests. */
export interface Account {
  email: string
  user_id: string
  restaurant_id: string
  hq_id: string
  role: string
}

export interface NewAccount extends Account {
  password: string
  pin: string
}

export type SecretKind = 'password' | 'pin'

export const accountTables = `
  create table if not exists accounts (
    email text primary key,
    user_id text not null,
    restaurant_id text not null,
    hq_id text not null,
    role text not null,
    password_hash text not null,
    pin_hash text not null,
    active boolean not null default true
  );
  create table if not exists sessions (
    token_digest text primary key,
    email text not null references accounts on delete cascade,
    used_on date not null default current_date
  );
  create table if not exists login_tries (
    email text not null,
    kind text not null,
    tries int not null default 1,
    since timestamptz not null default now(),
    primary key (email, kind)
  );`

const columns = 'accounts.email, user_id, restaurant_id, hq_id, role'

export async function createAccount(pool: Pool, account: NewAccount): Promise<void> {
  const { email, user_id, restaurant_id, hq_id, role, password, pin } = account
  await pool.query(
    `insert into accounts (email, user_id, restaurant_id, hq_id, role, password_hash, pin_hash)
     values ($1, $2, $3, $4, $5, $6, $7)`,
    [email.toLowerCase(), user_id, restaurant_id, hq_id, role, await hash(password), await hash(pin)],
  )
}

/** The account that an e-mail and its password or PIN open; null when they don't fit. */
export async function checkSecret(
  pool: Pool,
  email: string,
  kind: SecretKind,
  secret: string,
): Promise<Account | null | { minutesToWait: number }> {
  const name = email.trim().toLowerCase().slice(0, 254)
  const minutesToWait = await countTry(pool, name, kind)
  if (minutesToWait) return { minutesToWait }

  const { rows } = await pool.query(
    `select ${columns}, ${kind}_hash as hash from accounts where email = $1 and active`,
    [name],
  )
  const { hash: kept = await nobody, ...account } = rows[0] ?? {}
  if (!(await fits(secret, kept)) || rows.length === 0) return null
  await pool.query('delete from login_tries where email = $1 and kind = $2', [name, kind])
  return account as Account
}

/**
 * A PIN has only ten thousand values, so an e-mail gets five tries in a quarter of an hour. Each try is counted before
 * it is made: many at once don't get past the count. Gives the minutes until the next one is allowed, or 0.
 */
async function countTry(pool: Pool, email: string, kind: SecretKind): Promise<number> {
  await pool.query(`delete from login_tries where since < now() - interval '15 minutes'`)
  const {
    rows: [{ tries, minutes }],
  } = await pool.query(
    `insert into login_tries (email, kind) values ($1, $2)
     on conflict (email, kind) do update set tries = login_tries.tries + 1
     returning tries, 15 - extract(minute from now() - since)::int as minutes`,
    [email, kind],
  )
  return tries > 5 ? Math.max(minutes, 1) : 0
}

/** A new session, by its token and by the name under which it is kept. Sessions that nobody used for 90 days end. */
export async function openSession(pool: Pool, account: Account): Promise<{ token: string; session: string }> {
  const token = randomBytes(32).toString('base64url')
  const session = digest(token)
  await pool.query('delete from sessions where used_on < current_date - 90')
  await pool.query('insert into sessions (token_digest, email) values ($1, $2)', [session, account.email])
  return { token, session }
}

export async function endSession(pool: Pool, session: string): Promise<void> {
  await pool.query('delete from sessions where token_digest = $1', [session])
}

export const accountOfToken = (pool: Pool, token: string) => accountOfSession(pool, digest(token))

export async function accountOfSession(pool: Pool, session: string): Promise<Account | null> {
  const { rows } = await pool.query(
    `select ${columns}, used_on < current_date as is_stale
     from sessions join accounts using (email) where token_digest = $1 and active`,
    [session],
  )
  if (rows.length === 0) return null
  const { is_stale, ...account } = rows[0]
  if (is_stale) await pool.query('update sessions set used_on = current_date where token_digest = $1', [session])
  return account
}

const digest = (token: string) => createHash('sha256').update(token).digest('hex')

const derive = promisify<string, Buffer, number, Buffer>(scrypt)

async function hash(secret: string): Promise<string> {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(secret, salt, 32)).toString('hex')}`
}

async function fits(secret: string, kept: string): Promise<boolean> {
  const [salt, key] = kept.split(':').map((part) => Buffer.from(part, 'hex'))
  return timingSafeEqual(await derive(secret, salt, key.length), key)
}

/** An unknown e-mail costs as much time as a known one, so nobody can try out who has an account. */
const nobody = hash(randomBytes(16).toString('hex'))
