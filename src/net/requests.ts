import { isAxiosError, type AxiosError, type AxiosResponse } from 'axios'
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { reportOf } from '../common/failure'
import { string } from '../i18n'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import { apiClient } from './apiClient'

/** What every endpoint answers; its own fields stand beside these. A failure is one with `status` 0. */
export interface ReplyBody {
  status?: number | string
  statusCode?: number | string
  message?: string
}

export interface ApiResponse<Body = unknown> {
  /** The HTTP status; none when no answer came. */
  status?: number
  data: ReplyBody & Partial<Body>
}

/**
 * Nobody waits for a request that fails without a toast, and most are asked again by themselves. On a line that was cut
 * each holds one of the browser's few connections in vain, while a docket waits for one.
 */
const limitFor = (showsToast: boolean) => (showsToast ? {} : { timeout: 5000 })

/** POSTs and always resolves: a failure comes back as an envelope, after staff and reports were told. */
export function apisRequest<Body = unknown>(
  address: string,
  body: unknown,
  showsToast = true,
  headers: Record<string, string> = {},
): Promise<ApiResponse<Body>> {
  const isRefusedLogin = (failure: AxiosError) => address.includes('login') && failure.response?.status === 400
  return settle(
    apiClient.post(address, body, { headers, ...limitFor(showsToast) }),
    address,
    'apisRequest',
    (failure) => showsToast && !isRefusedLogin(failure),
  )
}

/** GETs, likewise; without the toast flag only a missing network or session passes in silence. */
export function apisRequestGet<Body = unknown>(address: string, showsToast = true): Promise<ApiResponse<Body>> {
  return settle(
    apiClient.get(address, limitFor(showsToast)),
    address,
    'apisRequestGet',
    (failure) => showsToast || !isToBeExpected(failure),
  )
}

/** PUTs, with the toasts of `apisRequestGet`. */
export function apisRequestPut<Body = unknown>(
  address: string,
  body: unknown,
  showsToast = true,
): Promise<ApiResponse<Body>> {
  return settle(
    apiClient.put(address, body, limitFor(showsToast)),
    address,
    'apisRequestPut',
    (failure) => showsToast || !isToBeExpected(failure),
  )
}

/**
 * For a reply that is no success to its caller. The words of most have been on show since they came, and those of a
 * failure in staff's language, which its message isn't.
 */
export function tellRefusal(reply: ReplyBody): void {
  if (!reply.message || isSuccess(reply)) showToast(reply.message || string('somethingWentWrong'))
}

/** The client's own texts name status codes and milliseconds, in English only. */
export const inStaffWords = (failure: unknown): string =>
  string(isAxiosError(failure) && !failure.response ? 'networkError' : 'somethingWentWrong')

/** Without a network and after a log-out, staff needn't hear of what they haven't asked for. */
const isToBeExpected = ({ response }: AxiosError) => !response || response.status === 401

async function settle<Body>(
  request: Promise<AxiosResponse<ApiResponse<Body>['data']>>,
  address: string,
  caller: string,
  isShown: (failure: AxiosError) => boolean,
): Promise<ApiResponse<Body>> {
  try {
    const answer = await request
    // Callers read the body's fields, also those of a reply that came without one.
    const reply = { ...answer, data: answer.data ?? {} }
    if (!isSuccess(reply.data)) {
      // The log-in screen words its own refusals.
      if (reply.data.message && address !== AppConstants.loginApis) showToast(reply.data.message)
      report(reply)
    }
    return reply
  } catch (cause) {
    const failure = cause as AxiosError
    if (failure.message && isShown(failure)) showToast(inStaffWords(failure))
    const { method, path, httpStatus, message } = report(failure)
    reportFailure(caller, new Error(`${method} ${path}: ${httpStatus ?? ''} ${message}`))
    const data = { message: failure.message, status: 0 } as ApiResponse<Body>['data']
    return { status: failure.response?.status, data }
  }
}

const isSuccess = ({ status, statusCode }: ReplyBody) => Number(status) === 1 || Number(statusCode) === 200

function report(outcome: AxiosResponse | AxiosError) {
  const record = reportOf(outcome)
  jitsuEvent(JITSU_EVENTS.API_ERROR, { error: JSON.stringify(record) })
  return record
}
