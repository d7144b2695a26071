import { rd, restaurant_user, role_permission } from '../../src/database/schema'
import { checkSecret, openSession, type Account } from '../accounts'
import { done, refused, type Reply, type Request, type Route } from '../router'
import { readAsServer } from '../sync'
import { issueSyncToken } from '../syncTokens'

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

type OpenRequest = Omit<Request, 'account'>

async function logIn({ body, pool }: OpenRequest, kind: 'password' | 'pin', field: string): Promise<Reply> {
  const account = await checkSecret(pool, String(body.login_email ?? ''), kind, String(body[field] ?? ''))
  if (account === 'locked') return refused('Too many attempts. Please try again in 15 minutes.')
  if (!account) return refused('Your login details are invalid.')
  return done({
    token: await openSession(pool, account),
    realm_token: await issueSyncToken(pool, account),
    hq_id: account.hq_id,
    user_id: account.user_id,
    role: account.role,
    ...(await profileOf(pool, account)),
  })
}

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
