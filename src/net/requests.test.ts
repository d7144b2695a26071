import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { apisRequest, apisRequestGet, apisRequestPut } from '.'
import { AppConstants } from '../common/appConstants'
import { applySettings } from '../common/config'
import { protectedStore } from '../platform/protectedStore'
import { storage } from '../platform/storage'
import { showToast } from '../platform/toast'

vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
vi.mock('../platform/toast')
const line = vi.hoisted(() => ({ isOpen: true }))
vi.mock('../platform/host', () => ({ throughHost: (url: string) => url, lineIsOpen: async () => line.isOpen }))

const reports = vi.hoisted(() => [] as unknown[])
vi.mock('../common/log', () => ({ log: (...line: unknown[]) => reports.push(line) }))
vi.mock('../platform/crashReporter', () => ({
  crashReporter: { capture: (error: unknown) => reports.push(String(error)) },
}))
vi.mock('../analytics', () => ({
  JITSU_EVENTS: { API_ERROR: 'API_ERROR' },
  jitsuEvent: (...event: unknown[]) => reports.push(event),
}))

const seen: { headers: IncomingMessage['headers']; body: string }[] = []
let answer: (response: ServerResponse) => unknown
const server = createServer(async (request, response) => {
  let body = ''
  for await (const chunk of request) body += chunk
  seen.push({ headers: request.headers, body })
  answer(response.setHeader('content-type', 'application/json'))
})
const reply =
  (body: object, status = 200) =>
  (response: ServerResponse) =>
    response.writeHead(status).end(JSON.stringify(body))
const hangUp = (response: ServerResponse) => response.destroy()

/** Repetitions wait for seconds; here the waits are only noted. */
const waits: number[] = []
const startTimer = globalThis.setTimeout
vi.spyOn(globalThis, 'setTimeout').mockImplementation(((run: () => void, ms = 0) => {
  if (ms >= 1000 && ms < 5000) waits.push(ms)
  return startTimer(run, ms >= 1000 && ms < 5000 ? 0 : ms)
}) as typeof setTimeout)

beforeAll(async () => {
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  applySettings({ baseUrlNest: `http://127.0.0.1:${(server.address() as AddressInfo).port}/` })
})
afterAll(() => server.close())
beforeEach(async () => {
  for (const list of [seen, waits, reports]) list.length = 0
  vi.mocked(showToast).mockClear()
  await protectedStore.remove('storage_Key')
  await storage.remove('countryLng')
})

describe('what a request carries', () => {
  test('the stored language, country and token, read anew each time', async () => {
    answer = reply({ status: 1 })
    await apisRequestGet(AppConstants.partnerFEVersion)
    await protectedStore.set('storage_Key', '{"loggedInToken":"t0ken"}')
    await storage.set('countryLng', '{"country":"ID","language":"id"}')
    await apisRequestGet(AppConstants.partnerFEVersion)
    expect(seen[0].headers).toMatchObject({ 'accept-language': 'en-US', 'country-code': 'MY' })
    expect(seen[0].headers).not.toHaveProperty('authorization')
    expect(seen[1].headers).toMatchObject({
      'accept-language': 'id-ID',
      'country-code': 'ID',
      authorization: 'Bearer t0ken',
    })
  })

  test('none of them when the session is damaged, and the report quotes nothing of it', async () => {
    answer = reply({ status: 1 })
    await protectedStore.set('storage_Key', 't0ken')
    expect(await apisRequestGet(AppConstants.partnerFEVersion)).toMatchObject({ data: { status: 1 } })
    expect(seen[0].headers).not.toHaveProperty('country-code')
    expect(reports).toHaveLength(3)
    expect(JSON.stringify(reports)).not.toContain('t0ken')
  })

  test('a form with its boundary, whatever content type the caller names', async () => {
    answer = reply({ status: 1 })
    const form = new FormData()
    form.append('order_id', '7')
    await apisRequest(AppConstants.upload_realm_s3, form, true, { 'content-type': 'multipart/form-data' })
    const boundary = /boundary=(.+)/.exec(seen[0].headers['content-type'] ?? '')?.[1]
    expect(boundary && seen[0].body.includes(boundary)).toBe(true)
  })
})

describe('repetitions', () => {
  test.each([
    ['GET after a broken connection', hangUp, () => apisRequestGet(AppConstants.partnerFEVersion), 4],
    ['PUT after a server fault', reply({}, 503), () => apisRequestPut(AppConstants.acknowledgePrint, {}), 4],
    ['GET after a refusal', reply({}, 404), () => apisRequestGet(AppConstants.partnerFEVersion), 1],
    ['POST after a broken connection', hangUp, () => apisRequest(AppConstants.addRefund, { amount: 5 }), 1],
    ['POST after a server fault', reply({}, 500), () => apisRequest(AppConstants.addRefund, { amount: 5 }), 1],
  ])('%s', async (_, outcome, send, attempts) => {
    answer = outcome
    expect((await send()).data.status).toBe(0)
    expect(seen).toHaveLength(attempts)
    expect(waits).toEqual([1000, 2000, 3000].slice(0, attempts - 1))
  })
})

test('nothing that may not be repeated leaves on a line that was cut', async () => {
  line.isOpen = false
  onTestFinished(() => void (line.isOpen = true))
  await apisRequest(AppConstants.addRefund, { amount: 5 })
  expect(seen).toEqual([])
  expect(showToast).toHaveBeenCalledWith('Network Error')
})

describe('what staff are told', () => {
  const unreachable = (response: ServerResponse) => response.writeHead(502, { 'x-service-unreachable': '1' }).end()

  test.each([
    [
      'a success said in a text',
      reply({ status: '1', message: 'Done' }),
      () => apisRequest(AppConstants.addRefund, {}),
      null,
    ],
    [
      'a refusal, also without the toast flag',
      reply({ statusCode: 201, message: 'Too late' }),
      () => apisRequest(AppConstants.addRefund, {}, false),
      'Too late',
    ],
    ['a refused log-in', reply({ status: 0, message: 'Wrong' }), () => apisRequest(AppConstants.loginApis, {}), null],
    ['a log-in answered with 400', reply({}, 400), () => apisRequest(AppConstants.loginApis, {}), null],
    ['no network', unreachable, () => apisRequestGet(AppConstants.partnerFEVersion), 'Network Error'],
    [
      'no network, without the toast flag',
      unreachable,
      () => apisRequestGet(AppConstants.partnerFEVersion, false),
      null,
    ],
    [
      'the log-out, without the toast flag',
      reply({}, 401),
      () => apisRequestGet(AppConstants.partnerFEVersion, false),
      null,
    ],
    [
      'a failed GET, also without the flag',
      reply({}, 404),
      () => apisRequestGet(AppConstants.partnerFEVersion, false),
      'Something went wrong',
    ],
    ['a failed POST without the flag', reply({}, 500), () => apisRequest(AppConstants.addRefund, {}, false), null],
  ])('%s', async (_, outcome, send, toast) => {
    answer = outcome
    await send()
    expect(vi.mocked(showToast).mock.calls).toEqual(toast === null ? [] : [[toast]])
  })
})

test('a reply without a body has no fields, and fails nobody who reads them', async () => {
  answer = (response) => response.end('null')
  expect(await apisRequestGet(AppConstants.partnerFEVersion)).toMatchObject({ status: 200, data: {} })
})

test('reports of a failure hold neither what was sent nor the token', async () => {
  answer = reply({ message: 'No such user' }, 401)
  await protectedStore.set('storage_Key', '{"loggedInToken":"t0ken"}')
  const { status, data } = await apisRequest(`${AppConstants.loginApis}?pin=4711`, { password: 'hush' })
  expect([status, data]).toEqual([401, { message: 'Request failed with status code 401', status: 0 }])
  expect(reports).toHaveLength(3)
  expect(JSON.stringify(reports)).toContain('/api/auth/login')
  expect(JSON.stringify(reports)).not.toMatch(/hush|t0ken|4711/)
})
