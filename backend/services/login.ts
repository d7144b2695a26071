/*
 * Checks a login and answers with new tokens and all that the device needs to start: the account's
 * ids and role, the permissions, and the restaurant's details and settings. Both routes run
 * through `logIn` and differ only in the kind of secret and the body field that holds it. Tokens
 * are issued only after the secret has been accepted.
 */
import { rd, restaurant_user, role_permission } from '../../src/database/schema'
import { checkSecret, type Account, type SecretKind } from '../accounts'
import { done, refused, type Reply, type Request, type Route } from '../router'
import { readAsServer } from '../sync'
import { issueTokens } from '../syncTokens'

/** A device logs in with the account's password or, on the PIN screen, with its PIN. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: 'api/auth/login',
    open: true,
    handle: (request) => logIn(request, 'password', 'password'),
  },
  {
    method: 'POST',
    path: 'api/auth/admin/verify',
    open: true,
    handle: (request) => logIn(request, 'pin', 'admin_cred'),
  },
]

/**
 * Open routes run before anyone is logged in, so their handlers can't count on an account.
 */
type OpenRequest = Omit<Request, 'account'>

async function logIn({ body, headers, pool }: OpenRequest, kind: SecretKind, field: string): Promise<Reply> {
  // There are three outcomes: nothing for wrong details, an object with `minutesToWait` after too
  // many tries, or the account. A missing or null field, or one that holds an object, is passed on
  // as empty text.
  const account = await checkSecret(pool, textOf(body.login_email), kind, textOf(body[field]))
  if (!account) return refused('Your login details are invalid.')
  if ('minutesToWait' in account) return refused(tooManyTries(account.minutesToWait, headers['accept-language']), 429)
  return done({
    ...(await issueTokens(pool, account)),
    hq_id: account.hq_id,
    user_id: account.user_id,
    role: account.role,
    ...(await profileOf(pool, account)),
  })
}

/** The database takes no zero character. */
const textOf = (value: unknown) => (typeof value === 'object' ? '' : String(value ?? '').replaceAll('\0', ''))

/**
 * Only the start of the header counts: `id-ID,en` gives Indonesian, `en,id` English.
 */
const tooManyTries = (minutes: number, language = '') =>
  language.startsWith('id')
    ? `Terlalu banyak percobaan. Silakan coba lagi dalam ${minutes} menit.`
    : `Too many attempts. Please try again in ${minutes} ${minutes === 1 ? 'minute' : 'minutes'}.`

/**
 * Roles overlap, as a cashier may do all that a waiter may; the set lists each permission once for
 * a user with both.
 */
async function profileOf(pool: OpenRequest['pool'], { restaurant_id, user_id }: Account) {
  const [restaurant] = await readAsServer(pool, restaurant_id, rd)
  const [user] = await readAsServer(pool, restaurant_id, restaurant_user, { user_id })
  const roles = await readAsServer(pool, restaurant_id, role_permission, { role: user.user_roles })
  return {
    permissions: [...new Set(roles.flatMap((role) => role.permissions))],
    user_details: {
      restaurant_id,
      restaurant_name: restaurant.name,
      country_code: restaurant.country_code,
      logo: restaurant.logo,
      user_id,
      user_name: user.user_name,
      user_type: user.user_type,
      restaurant_settings: restaurant.settings,
    },
  }
}
