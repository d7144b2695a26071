import { isAxiosError, type AxiosResponse } from 'axios'
import { string } from '../i18n'
import type { ReplyBody } from '../net/requests'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'

/** Whether the server did what was asked of it. If not, staff have read its reason, where it gave one. */
export async function isDoneByServer(
  request: Promise<AxiosResponse<ReplyBody>>,
  isDone: (body: ReplyBody) => boolean,
): Promise<boolean> {
  let body: ReplyBody | undefined
  try {
    body = (await request).data ?? {}
    if (isDone(body)) return true
  } catch (error) {
    const failure = isAxiosError<ReplyBody>(error) ? error : null
    body = failure?.response?.data
    // The request that an HTTP error carries holds the session's token.
    reportFailure(`${failure?.config?.url ?? 'A request'} failed`, new Error(failure?.message ?? String(error)))
  }
  showToast(body?.message || string('somethingWentWrong'))
  return false
}
