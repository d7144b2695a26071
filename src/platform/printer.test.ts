import { expect, onTestFinished, test, vi } from 'vitest'
import type { SlipOutcome, SlipWaits } from '../common/hostCalls'

type Reply = SlipOutcome | SlipWaits
const replies: (Reply | Reply[] | Promise<never> | Error)[] = []
const calls: string[] = []
let lastBody = ''

vi.mock('./timers')
vi.mock('./protectedStore')
vi.stubGlobal('fetch', async (address: string, { body }: { body: string }) => {
  calls.push(address.replace('/host/call/', ''))
  lastBody = body
  const reply = await replies.shift()!
  if (!(reply instanceof Error)) return Response.json({ reply })
  // The line may break in the middle of an answer, too.
  if (replies.length % 2) throw reply
  return new Response(new ReadableStream({ start: (body) => body.error(reply) }))
})
const { handDocketToHost, printBytes } = await import('./printer')

test('a slip that takes long is asked for, through a restart of the host too', async () => {
  vi.useFakeTimers()
  const away = new DOMException('The device host does not answer', 'TimeoutError')
  const open = { waitsFor: null }
  replies.push(open, open, away, away, { printed: true }, open, { printed: false, trouble: 'paper' })
  const first = printBytes('10.0.0.1:9100', [1])
  await vi.advanceTimersByTimeAsync(2000)
  await first
  expect(calls).toEqual(['printSlip', ...Array(4).fill('slipOutcome')])

  const second = expect(printBytes('10.0.0.1:9100', [1])).resolves.toEqual({ printed: false, trouble: 'paper' })
  await vi.advanceTimersByTimeAsync(500)
  await second
})

test.each([
  ['back within seconds', 2, { printed: true }],
  ['away for longer', 100, { printed: false, trouble: 'host' }],
])('a drawer whose line is %s', async (_, failures, outcome) => {
  vi.useFakeTimers()
  replies.splice(0, Infinity, ...Array(failures).fill(new DOMException('No line', 'TimeoutError')), { printed: true })
  const opening = expect(printBytes('10.0.0.1:9100', [1])).resolves.toEqual(outcome)
  await vi.advanceTimersByTimeAsync(15_000)
  await opening
})

const docket = { orderId: '1', printId: '1', isByHand: false, printsAt: '1', order: '', counter: '', device: '' }

test('a docket leaves at once though the call before hangs, and after what the kitchen must read first', async () => {
  vi.useFakeTimers()
  const hand = async (id: string) => {
    const handing = handDocketToHost({ id, address: '10.0.0.1:9100', bytes: [1], docket })
    await vi.advanceTimersByTimeAsync(1)
    return { handing }
  }
  replies.splice(0, Infinity, new Promise<never>(() => {}), [{ printed: true }, { waitsFor: null }])
  const [dish, isOff] = [await hand('dish'), await hand('it is off')]
  expect(JSON.parse(lastBody).dockets.map(({ id }: { id: string }) => id)).toEqual(['dish', 'it is off'])
  expect(await Promise.all([dish.handing, isOff.handing])).toEqual([{ printed: true }, { waitsFor: null }])
})

test('what waited for the line leaves as soon as it is back, however long its call may take', async () => {
  vi.useFakeTimers()
  const limits = vi.spyOn(AbortSignal, 'timeout').mockImplementation((limit) => ({ limit }) as never)
  onTestFinished(() => limits.mockRestore())
  let isAway = true
  vi.stubGlobal('fetch', async (address: string, { body, signal }: { body: string; signal: { limit: number } }) => {
    const silence = new DOMException('No line', 'TimeoutError')
    // What is sent on a line that was cut hangs there.
    if (isAway) await new Promise((_, fail) => setTimeout(fail, signal.limit, silence))
    return Response.json({ reply: address === '/hello' || JSON.parse(body).dockets.map(() => ({ printed: true })) })
  })
  const onPaper = vi.fn()
  const pictures = Array(60_000).fill(1)
  void handDocketToHost({ id: 'pictures', address: '10.0.0.1:9100', bytes: pictures, docket }).then(onPaper)
  await vi.advanceTimersByTimeAsync(3500)
  isAway = false
  await vi.advanceTimersByTimeAsync(2000)
  expect(onPaper).toHaveBeenCalled()
})

test('dockets that a slow line never gets across together go in smaller calls, in their order', async () => {
  vi.useFakeTimers()
  const taken: string[] = []
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    if (body.length > 100_000) throw new DOMException('Too much', 'TimeoutError')
    const { dockets } = JSON.parse(body)
    taken.push(...dockets.map(({ id }: { id: string }) => id))
    return Response.json({ reply: dockets.map(() => ({ waitsFor: null })) })
  })
  const ids = Array.from({ length: 15 }, (_, place) => `${place}`)
  const bytes = Array(9000).fill(1)
  const handings = ids.map((id) => handDocketToHost({ id, address: '10.0.0.1:9100', bytes, docket }))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(taken).toEqual(ids)
  await Promise.all(handings)
})
