/** What may leave the device about a failure or a refused request. */
export interface FailureReport {
  message?: string
  name?: string
  method?: string
  path?: string
  httpStatus?: number
  status?: unknown
  statusCode?: unknown
}

/** The parts of an HTTP client's failures and replies that are safe to read; everything else may hold a secret. */
interface RequestRecord {
  config?: { method?: string; url?: string }
  response?: RequestRecord
  status?: number
  data?: unknown
}

/**
 * A small record made for reports. The failure or reply itself also holds what was sent and received: passwords,
 * PINs, tokens.
 */
export function reportOf(cause: unknown): FailureReport {
  if (typeof cause !== 'object' || cause === null) return { message: String(cause) }
  const { message, name } = cause as Partial<Error>
  const { config, ...record } = cause as RequestRecord
  if (!config) return { name, message }
  const reply = 'response' in record ? record.response : 'data' in record ? record : undefined
  const body = (typeof reply?.data === 'object' ? reply.data : null) as FailureReport | null
  return {
    method: config.method?.toUpperCase(),
    path: config.url?.replace(/^\w+:\/\/[^/]*/, '').replace(/[?#].*/, ''),
    httpStatus: reply?.status,
    status: body?.status,
    statusCode: body?.statusCode,
    message: body?.message ?? message,
  }
}
