import { AppConstants } from '../common/appConstants'
import { realmLogin } from '../database'
import { string } from '../i18n'
import { apisRequest, type ApiResponse } from '../net'
import { showToast } from '../platform/toast'
import { isDatabaseMode, type ActionCreators, type StoredSession, type UserDetails } from '../store'

export interface LoginRequest {
  login_email: string
  password: string
  role: 'rest_admin'
  app_version: string
  device_type: string
  device_id: string
}

/** For whoever has a PIN for the back office. */
export interface PinLoginRequest extends Pick<LoginRequest, 'login_email' | 'role'> {
  admin_cred: string
}

/** What the server says of somebody whom it lets in. */
export interface LoginReply {
  token: string
  realm_token: string
  hq_id: StoredSession['loggedInHQ_ID']
  user_id: StoredSession['loggedInUser_ID']
  role: string
  permissions: string[]
  user_details: UserDetails
}
export type LoginReplyBody = ApiResponse<LoginReply>['data']

/** Why nobody was logged in; null when the next screen is on its way, or a toast has said what is wrong. */
export type LoginProblem = 'invalidCredentials' | 'noInternet' | { tooManyTries: string } | null

export async function logIn(request: LoginRequest, login: typeof ActionCreators.login): Promise<LoginProblem> {
  const { status, data } = await apisRequest<LoginReply>(AppConstants.loginApis, request)
  if (isAccepted(data)) return startSession(data, login)
  if (isLockedOut(data)) return { tooManyTries: data.message }
  const isUnanswered = data.message === AppConstants.k_network_error || data.message === AppConstants.k_timeout
  if (isUnanswered) return 'noInternet'
  return isJudged(status) ? 'invalidCredentials' : null
}

export function isAccepted(reply: LoginReplyBody): reply is LoginReplyBody & LoginReply {
  return Number(reply.status) === 1 && Boolean(reply.token)
}

/** A server that is busy or away has said nothing about what was typed. */
export const isJudged = (status: ApiResponse['status']): boolean => status !== undefined && status < 500

/** The server's message then says when to try again. */
export function isLockedOut(reply: LoginReplyBody): reply is LoginReplyBody & { message: string } {
  return Number(reply.statusCode) === 429 && Boolean(reply.message)
}

/** Without its device-sync user a device of database mode would stand there without any data. */
export async function startSession(reply: LoginReply, login: typeof ActionCreators.login): Promise<LoginProblem> {
  const { token, realm_token, hq_id, user_id, role, permissions, user_details } = reply
  const sync = await realmLogin(realm_token)
  if (sync !== 'loggedIn' && isDatabaseMode({ loggedInUser_Details: user_details })) {
    if (sync === 'unreachable') return 'noInternet'
    showToast(string('somethingWentWrong'))
    return null
  }
  login(token, realm_token, hq_id, user_id, role, permissions, user_details, true)
  return null
}
