/*
 * Runs the real print configuration and queue against a faked host, server and toasts, and checks
 * what reaches paper, what the server is told and what staff see. The fakes write into shared
 * lists that are emptied before each test. The modules themselves are loaded once and keep their
 * state, so the tests use printing ids of their own. Which printer fails is decided by its
 * address: through the offline set, or by the one address that is out of paper.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { HostCalls } from '../common/hostCalls'
import type { PrintDataRecord } from '../slips/printRecord'

type PrintCall = HostCalls['printSlip']['args']
const { printed, offline, server, acknowledged, toasts } = vi.hoisted(() => ({
  printed: [] as PrintCall[],
  offline: new Set<string>(),
  server: { hears: true },
  acknowledged: [] as object[],
  toasts: [] as string[],
}))

const printSlip = (slip: PrintCall) => {
  if (offline.has(slip.address.split(':')[0])) return { printed: false, trouble: 'away' }
  if (slip.address === '10.0.0.9:9100') return { printed: false, trouble: 'paper' }
  // A slip whose id is known counts as printed but isn't listed again, so the list shows what
  // would really be on paper.
  if (!printed.some(({ id }) => id === slip.id)) printed.push(slip)
  return { printed: true }
}
vi.mock('../platform/host', () => ({
  hostTime: () => Date.now(),
  // A call with dockets gets a list of outcomes in the same order, any other call a single one.
  callHost: async (_: string, args: PrintCall | HostCalls['printDockets']['args']) =>
    'dockets' in args ? args.dockets.map(printSlip) : printSlip(args),
}))
vi.mock('../net', () => ({
  apisRequestPut: async (_: string, body: object) => {
    // A server that doesn't hear leaves no trace in the list and answers without success.
    if (server.hears) acknowledged.push(body)
    return { data: { success: server.hears } }
  },
}))
vi.mock('../platform/storage')
vi.mock('../platform/toast', () => ({ showToast: (text: string) => toasts.push(text) }))
vi.mock('../platform/timers')
vi.mock('../platform/crashReporter', () => ({ crashReporter: { capture() {} } }))

const { PrintConfig } = await import('./printConfig')
const { PrintQueue } = await import('./printQueue')

const slipFor = (ptr_name: string, text = 'Nasi Lemak'): PrintDataRecord => ({ ptr_name, data: [{ value: text }] })
const event = (printing_id: string, more = {}) => ({ action: 'new_print_format', printing_id, ...more })
const print = (records: PrintDataRecord[], request: object) =>
  PrintConfig.NewReceiptPrintFormat(records, request, undefined, null)
/**
 * Each run of bytes outside printable ASCII becomes one blank, so printer commands between words
 * don't disturb the patterns.
 */
const textOf = ({ bytes }: PrintCall) => atob(bytes).replace(/[^\x20-\x7e]+/g, ' ')

// The server's hearing isn't reset here, so a test that turns it off has to turn it on again.
beforeEach(() => {
  for (const list of [printed, acknowledged, toasts]) list.length = 0
  offline.clear()
})

test('an event is acknowledged once, as printed only when all its slips are on paper', async () => {
  const both = [slipFor('10.0.0.1:9100'), slipFor('10.0.0.2:9100', 'Teh Tarik')]
  expect(await print(both, event('a'))).toEqual({ printed: true, failedPrinters: [], isTold: true })
  expect(printed.map(({ address }) => address)).toEqual(['10.0.0.1:9100', '10.0.0.2:9100'])
  expect(textOf(printed[1])).toContain('Teh Tarik')
  expect(acknowledged).toEqual([{ printing_id: 'a', printed: true, print_not_needed: null, manually_printed: null }])

  offline.add('10.0.0.2')
  expect(await print(both, event('b'))).toMatchObject({ printed: false, failedPrinters: ['10.0.0.2:9100'] })
  expect(acknowledged[1]).toMatchObject({ printing_id: 'b', printed: false })
  expect(toasts).toEqual(['Please check your printer connection : 10.0.0.2:9100'])

  offline.clear()
  expect(await print(both, event('b'))).toMatchObject({ printed: true })
  // The first two entries belong to event a. Of event b, one slip was printed at the first try and
  // the other at the repeat, so each is there once.
  expect(printed.slice(2).map(({ address }) => address)).toEqual(['10.0.0.1:9100', '10.0.0.2:9100'])
})

test('nothing is acknowledged when no printer was reached', async () => {
  offline.add('10.0.0.1')
  await print([slipFor('10.0.0.1:9100')], event('c'))
  // Out of reach differs from refused: a printer without paper does lead to an acknowledgement,
  // with printed false, as a later test shows.
  expect(acknowledged).toEqual([])
})

test('a server that did not hear of a print is told again, and nothing prints twice', async () => {
  server.hears = false
  const byHand = event('g', { is_printed_manually: true })
  expect(await print([slipFor('10.0.0.1:9100')], byHand)).toMatchObject({ printed: true, isTold: false })
  server.hears = true
  // The repeat is not marked as made by hand, so it has to tell the server without a second slip.
  expect(await print([slipFor('10.0.0.1:9100')], event('g'))).toMatchObject({ printed: true, isTold: true })
  expect(printed).toHaveLength(1)
  expect(acknowledged).toMatchObject([{ printing_id: 'g', printed: true }])
})

test('a slip that a printer refuses is told as unprinted; a repeat by hand prints again', async () => {
  await print([slipFor('10.0.0.9:9100')], event('e'))
  expect(acknowledged).toMatchObject([{ printing_id: 'e', printed: false }])

  await print([slipFor('10.0.0.1:9100')], event('f'))
  await print([slipFor('10.0.0.1:9100')], event('f', { is_printed_manually: true }))
  // The fake host drops known ids, so two entries mean that the repeat by hand went out under an
  // id of its own.
  expect(printed).toHaveLength(2)
  // Entry 0 is event e, entry 1 the first print of f, and entry 2 its repeat by hand.
  expect(acknowledged[2]).toMatchObject({ printed: true, manually_printed: 1 })
  expect(PrintConfig.getSuccessManualPrintingIds()).toContain('f')
})

test('a docket of the server whose order is unknown here stays with the server until it is on paper', async () => {
  const docketFor = (ptr_name: string) => [{ ...slipFor(ptr_name), type: 'counter', ptr_id: 'hot' }]
  expect(await print(docketFor('10.0.0.9:9100'), event('h'))).toMatchObject({ printed: false })
  expect(await print(docketFor('10.0.0.1:9100'), event('h'))).toMatchObject({ printed: true })
  expect(acknowledged).toMatchObject([{ printed: false }, { printed: true }])
  // The refused try isn't listed, so the single entry is the second one. Its docket takes printsAt
  // from the record's ptr_id.
  expect(printed).toMatchObject([{ id: 'h/0', docket: { printsAt: 'hot', isAskedFor: true } }])
})

test('the drawer opens for a cash slip, before it and on its own lane, but not for the cashier report', async () => {
  // One network address with a port and one Bluetooth-style address, as both kinds must behave
  // alike.
  for (const printer of ['10.0.0.1:9100', '00:11:22:AA:BB:CC']) {
    await print([slipFor(printer)], { action: 'cash-in' })
    // ESC p is the ESC/POS command that pulses the drawer. It has to come as a job of its own
    // ahead of the slip, hence true, then false. The splice also empties the list for the next
    // address.
    expect(printed.splice(0).map(({ bytes }) => atob(bytes).startsWith('\x1Bp'))).toEqual([true, false])
  }
  await print([slipFor('10.0.0.1:9100')], { action: 'cashier_report_print' })
  // A single job means that no drawer command went out beside the report.
  expect(printed).toHaveLength(1)
})

test('old-format slips print on the same road, a broken record beside them is left out', async () => {
  const docket = {
    type: 'counter',
    printerName: '10.0.0.1:9100',
    counterName: 'Hot Kitchen',
    body: { Type: 'Takeaway' },
    items: [{ name: 'Set Berdua', qty: 2, combo_name: '(1) Mee Goreng' }],
  }
  const broken = { ptr_name: '10.0.0.1:9100', data: [null] } as unknown as PrintDataRecord
  const outcome = await PrintConfig.OldReceiptFormat([docket, broken], { type: 4 }, '', undefined, null)
  // The broken record makes the whole outcome a failure, though the docket beside it is on paper.
  expect(outcome.printed).toBe(false)
  expect(printed.map(textOf)).toEqual([expect.stringMatching(/Hot Kitchen.*Takeaway.*Set Berdua.*\(1\) Mee Goreng/)])
})

test('an old-format table change prints its first transfer slip, and the master list and bill with it', async () => {
  const transfer = {
    type: 'counter',
    printerName: '10.0.0.1:9100',
    counterName: 'Hot Kitchen',
    body: { Old_Table: 'A9', Table: 'B2' },
  }
  const list = {
    type: 'counter',
    printerName: '10.0.0.2:9100',
    counterName: 'Master List',
    body: { Table: 'B2' },
    items: [{ name: 'Laksa', qty: 1 }],
  }
  const bill = {
    type: 'receipt',
    printerName: '10.0.0.2:9100',
    header: ['Dapur Pandan'],
    order: { items: [{ name: 'Paket Sate', price: '135.000', qty: 1, amount: '135.000' }], bill: [] },
  }
  // The second transfer is a copy of the first, so four records must give three slips.
  await PrintConfig.NewReceiptPrintFormat([transfer, { ...transfer }, list, bill], { type: 6 }, undefined, null)
  expect(printed.map(textOf)).toEqual(
    [/OLD: A9 -+> NEW:B2/, /Master List.*Laksa/, /Dapur Pandan.*135\.000 1 +135\.000/].map((text) =>
      expect.stringMatching(text),
    ),
  )
})

test('a failure names the printer as staff do', async () => {
  // The names are keyed by the full address, port included, and the cause shows the name in its
  // place.
  const counterNames = { '10.0.0.9:9100': 'Bill Receipt' }
  const outcome = await print([{ ...slipFor('10.0.0.9:9100'), type: 'receipt' }], { type: 1, counterNames })
  expect(outcome.cause).toBe('Bill Receipt: the printer is out of paper')
  expect(toasts).toEqual([outcome.cause])
})

test('the queue prints an entry that nobody waits for, and drops one of an unknown type', async () => {
  // The type doubles as the slip's text, so the paper tells which entry got through.
  const entry = (type: string) => ({ type, requestData: {}, printdataArray: [slipFor('10.0.0.1:9100', type)] }) as never
  // The unknown type goes in first: were it printed, it would stand ahead of the other and the
  // list would not match.
  for (const type of ['something_else', 'post_api_resp']) PrintQueue.getInstance().addPrintToQueue(entry(type))
  // Adding to the queue returns nothing to wait for here, so the list is polled until the slip
  // turns up.
  await expect.poll(() => printed.map(textOf)).toEqual([expect.stringContaining('post_api_resp')])
})
