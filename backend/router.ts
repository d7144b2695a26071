import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Pool } from 'pg'
import { readJson } from '../src/common/readJson'
import { accountOfToken, type Account } from './accounts'
import { isDatabaseAway } from './postgres'
import { tellTrouble } from './trouble'
import { createTurns } from './turns'
import { isForeignPage } from './visitors'

/** What a service works with. Forms and JSON both arrive as `body`; uploaded files in it are `File`s. */
export interface Request {
  body: Record<string, unknown>
  query: Record<string, string>
  params: Record<string, string>
  headers: IncomingMessage['headers']
  account: Account
  pool: Pool
}

/** `status` 1 or `statusCode` 200 tells the app that it went well; `message` is for the staff. */
export interface Reply {
  status: 0 | 1
  statusCode: number
  message: string
  /** For a caller that goes by the HTTP status; it is no part of the body. */
  httpStatus?: number
  [field: string]: unknown
}

interface Place {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH'
  /** Segments that begin with ":" are parameters. */
  path: string
  /** Most bytes of a request with files; all others have at most 1 MB. Those with files are read two at a time. */
  limit?: number
}

/** Only `open` routes answer without a session. */
export type Route = Place &
  (
    | { open: true; handle(request: Omit<Request, 'account'>): Promise<Reply> }
    | { open?: false; handle(request: Request): Promise<Reply> }
  )

export const done = (fields: object = {}, message = 'Success'): Reply => ({
  status: 1,
  statusCode: 200,
  message,
  ...fields,
})

/** A request that was understood and turned down: the message reaches the staff. */
export const refused = (message: string, statusCode = 400): Reply => ({ status: 0, statusCode, message })

/** A request that must not go on, answered with an HTTP error. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message)
  }
}

export function createRouter(routes: readonly Route[], pool: Pool) {
  const table = routes.map((route) => ({ route, segments: segmentsOf(route.path) }))
  const uploads = createTurns(2)

  async function answer(incoming: IncomingMessage): Promise<Reply> {
    const url = URL.canParse(incoming.url ?? '', base) ? new URL(incoming.url ?? '', base) : new URL(base)
    const found = table
      .map(({ route, segments }) => ({ route, params: match(segments, segmentsOf(url.pathname)) }))
      .filter((entry) => entry.route.method === incoming.method)
      .find((entry) => entry.params !== null)
    if (!found) throw new HttpError(404, 'There is no such service')

    const { route } = found
    // Or any page that somebody has open on this machine could use up the owner's log-in tries.
    if (route.open && isForeignPage(incoming)) throw new HttpError(403, 'Only the app may ask')
    const account = route.open ? null : await accountOfToken(pool, bearer(incoming))
    if (!route.open && !account) throw new HttpError(401, 'Please log in again')
    const handle = async () => {
      const request = {
        body: await readBody(incoming, route.limit),
        query: Object.fromEntries(url.searchParams),
        params: found.params ?? {},
        headers: incoming.headers,
        pool,
      }
      if (!isReadable([request.body, request.query, request.params])) throw unreadable()
      if (route.open) return route.handle(request)
      stayInRestaurant(request, account!)
      return route.handle({ ...request, account: account! })
    }
    return route.limit ? uploads(handle) : handle()
  }

  return async (incoming: IncomingMessage, response: ServerResponse): Promise<void> => {
    const { httpStatus, ...reply } = await answer(incoming).catch((cause: unknown): Reply => {
      if (cause instanceof HttpError) return refused(cause.message, cause.status)
      if (pool.ending || isDatabaseAway(cause)) return refused('The server is busy. Please try again in a moment.', 503)
      tellTrouble(`${incoming.method} ${incoming.url?.split('?')[0]} failed:`, cause)
      return refused('Something went wrong', 500)
    })
    const isHttpError = reply.status === 0 && [401, 403, 404, 413, 500, 503].includes(reply.statusCode)
    response.writeHead(httpStatus ?? (isHttpError ? reply.statusCode : 200), {
      'content-type': 'application/json; charset=utf-8',
      'cache-control': 'no-store',
    })
    response.end(JSON.stringify(reply))
  }
}

const usualLimit = 1_000_000
const base = 'http://backend'
const segmentsOf = (path: string) => path.split('/').filter(Boolean)

function match(pattern: string[], path: string[]): Record<string, string> | null {
  if (pattern.length !== path.length) return null
  const params: Record<string, string> = {}
  for (const [index, segment] of pattern.entries()) {
    if (segment.startsWith(':')) params[segment.slice(1)] = decode(path[index])
    else if (segment !== path[index]) return null
  }
  return params
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    throw new HttpError(404, 'There is no such service')
  }
}

export const bearer = ({ headers }: Pick<IncomingMessage, 'headers'>) =>
  headers.authorization?.match(/^Bearer (.+)$/)?.[1] ?? ''

/** Every way in which a request names a restaurant must name that of its session; an empty name stands for it too. */
function stayInRestaurant({ params, query, body }: Omit<Request, 'account'>, account: Account): void {
  const named = [params.restaurant_id, query.restaurant_id, body.restaurant_id, body.rest_id]
  if (named.some((id) => id != null && id !== '' && id !== account.restaurant_id)) {
    throw new HttpError(403, 'This restaurant is not yours')
  }
}

async function readBody(incoming: IncomingMessage, limitOfFiles = usualLimit): Promise<Record<string, unknown>> {
  const type = incoming.headers['content-type'] ?? ''
  const limit = /^multipart\/form-data/i.test(type) ? limitOfFiles : usualLimit
  const chunks: Buffer[] = []
  let size = 0
  // One that is too large is read to its end all the same: whoever is still sending would miss the answer.
  for await (const chunk of incoming) {
    size += chunk.length
    if (size <= limit) chunks.push(chunk)
  }
  if (size > limit) throw new HttpError(413, 'The request is too large')
  if (size === 0) return {}
  const content = Buffer.concat(chunks)
  try {
    if (/^(multipart\/form-data|application\/x-www-form-urlencoded)/i.test(type)) {
      const form: unknown = await new Response(content, { headers: { 'content-type': type } }).formData()
      return Object.fromEntries(form as Iterable<[string, unknown]>)
    }
    const parsed = readJson(content.toString(), 10_000)
    if (parsed && typeof parsed === 'object' && !Array.isArray(parsed)) return parsed as Record<string, unknown>
  } catch {
    // what can't be read is refused below
  }
  throw unreadable()
}

const unreadable = () => new HttpError(400, 'The request could not be read')

/** Services take what they are sent as texts: PostgreSQL stores no zero character, and `String()` needs `toString`. */
function isReadable(values: unknown[]): boolean {
  // The list grows while it is read: a request may be nested deeper than functions can be.
  for (const value of values) {
    if (typeof value === 'string' && value.includes('\0')) return false
    if (typeof value !== 'object' || value === null) continue
    if (Object.hasOwn(value, 'toString')) return false
    for (const part of Array.isArray(value) ? value : Object.entries(value).flat()) values.push(part)
  }
  return true
}
