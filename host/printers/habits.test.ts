/*
 * Runs the print host against emulated printers on a clock of its own, so that hours of waiting
 * pass in moments. Before each test the clock begins to run by itself and a host opens on a new
 * folder. The test then switches printers on, hands slips over, and compares the outcome that the
 * host reports with what is on the printer's paper. The mocks lead the host's lines and card
 * look-ups to the shared map of printers that are switched on. The counters of addresses and slips
 * run on through the tests, so that a new printer or slip never meets an old one's state.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { escpos } from '../../src/common/escpos'
import type { DocketTag, PrinterTrouble, SlipToPrint } from '../../src/common/hostCalls'
import { overLine } from './connection'
import { dial, EmulatedPrinter, network, type Habits } from './emulatedPrinter'
import { createPrinters, type Printers } from './index'
import { patience } from './slip'

// Only the dialling is exchanged. What overLine makes of a line is the program's own, so its
// handling of the bytes is tested too.
vi.mock(import('./connection'), async (load) => ({
  ...(await load()),
  openNetwork: async (address) => overLine(dial(address)),
}))
vi.mock(import('./networkCard'), () => ({
  // Null for a routed printer as well as for one that is off: the host sees no card in either
  // case.
  networkCardAt: async (address) => network.get(address)?.card ?? null,
}))
/** The test's clock leaves this module alone. */
vi.mock('node:timers/promises', () => ({
  // The global setTimeout is looked up at each call, so it is the test's clock once that is
  // installed. Options such as ref are dropped.
  setTimeout: (time: number, value: unknown) => new Promise((resolve) => setTimeout(resolve, time, value)),
}))

let printers: Printers
let journal: string
let isOver = false

beforeEach(() => {
  // setImmediate must stay real, since letTimePass waits by it. Date is in the list because
  // deadlines are compared with Date.now().
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  // Has to come before letTimePass, whose loop would otherwise end at once.
  isOver = false
  void letTimePass()
  journal = join(mkdtempSync(join(tmpdir(), 'printers-')), 'printed')
  startHost()
})
afterEach(() => {
  isOver = true
  // The map outlives the test, and so would the printers' intervals. Each printer deletes itself
  // from the map here, which a Map allows while it is iterated.
  for (const printer of network.values()) printer.switchOff()
})

/** Time goes on once everybody has done what can be done at this moment, however long the machine takes for it. */
async function letTimePass() {
  // Each turn lets pending promises and streams run before the clock jumps to the next timer.
  // Without that pause, a host's patience could run out before an answer already given has reached
  // it.
  while (!isOver) {
    await new Promise((done) => setImmediate(done))
    vi.advanceTimersToNextTimer()
  }
}

/**
 * A second call within a test is a new start of the program: the new host knows the former one's
 * journal, as the folder stays the same.
 */
const startHost = () => (printers = createPrinters({ journal, isPrinterAddress: () => true }))

let addresses = 0
/**
 * An address is passed only to put another printer in the place of a former one. The successor has
 * a new card, or none if it is routed.
 */
function switchOn(habits: Habits, address = `127.0.0.${++addresses}:9100`): EmulatedPrinter {
  const printer = new EmulatedPrinter(address, habits)
  printer.switchOn()
  return printer
}

let slips = 0
async function print({ address }: EmulatedPrinter, bytes: string | readonly number[], more: Partial<SlipToPrint> = {}) {
  const id = `${++slips}`
  // Not awaited, as the outcome is read from stateOf, by which a waiting docket can be followed
  // too. The loop asks whichever host is current, and goes on for as long as the slip merely
  // waits.
  void printers.print({ id, address, bytes: Buffer.from(bytes as string).toString('base64'), ...more })
  for (;;) {
    const state = printers.stateOf(id)
    if ('printed' in state) return state
    await delay(100)
  }
}

const dishes = 'Nasi Lemak\nSatay\nTeh Tarik\nLaksa\n'
/**
 * 40 lines of 41 bytes, 1640 in all: far more than the 200 that the printer below has room for.
 */
const longBill = `${'x'.repeat(40)}\n`.repeat(40)
const printed = { printed: true }
const away = { printed: false, trouble: 'away' }
const second = 1000
const hour = 3_600_000

const docket: DocketTag = {
  orderId: 'o1',
  printId: 'p1',
  isByHand: false,
  printsAt: 'hot',
  order: '#3-1',
  counter: 'Hot Kitchen',
  device: 'tablet',
  source: { name: 'p1', ask: {} },
}

const mutely: Habits = { ignores: ['status', 'done', 'clear', 'pulse'] }

/** Each printer gets four slips, and the roll ends within the third. What must be reported of that and of the fourth? */
const kinds: Record<string, [Habits, PrinterTrouble | null]> = {
  'answers everything': [{}, 'paper'],
  'reports its state by itself': [{ reports: true }, 'paper'],
  'is silent at first': [{ wakesAfter: 3 * second }, 'paper'],
  'says XOFF and XON': [{ pauses: true }, 'paper'],
  'tells its troubles but never the end of a slip': [{ ignores: ['done'] }, 'paper'],
  'tells only the end of a slip': [{ ignores: ['status'] }, 'fault'],
  'says nothing but XOFF and XON': [{ ...mutely, pauses: true }, 'fault'],
  'says nothing': [mutely, null],
}

test('a slip counts as printed if its printer has confirmed it, or has never been able to confirm anything', async () => {
  const tryOut = async ([name, [habits]]: [string, [Habits, unknown]]) => {
    const printer = switchOn(habits)
    const outcomes = [await print(printer, dishes), await print(printer, dishes)]
    // Whoever is believed may still be printing.
    await delay(second)
    expect(printer.lines, name).toHaveLength(8)
    printer.loadPaper(2)
    return [name, [...outcomes, await print(printer, dishes), await print(printer, dishes)]]
  }
  const expected = Object.entries(kinds).map(([name, [, trouble]]) => {
    // Null stands for a printer whose silence is believed: even the slips that the empty roll has
    // swallowed count as printed.
    const outcome = trouble ? { printed: false, trouble } : printed
    return [name, [printed, printed, outcome, outcome]]
  })
  expect(await Promise.all(Object.entries(kinds).map(tryOut))).toEqual(expected)
})

test('a bill longer than its printer takes at once is on paper whole, or told as unprinted', async () => {
  const printer = switchOn({ room: 200 })
  expect(await print(printer, longBill)).toEqual(printed)
  expect(printer.lines).toHaveLength(40)
  // The roll ends after 20 lines, or 820 bytes. Another 200 fill the printer and the rest stays on
  // the line, with any request behind it. So the host hears nothing and reports "away", not
  // "paper".
  printer.loadPaper(20)
  expect(await print(printer, longBill)).toEqual(away)
  printer.loadPaper()
  expect(await print(printer, dishes)).toEqual(printed)
})

test('a printer that has answered and then hangs has printed nothing since, also after a night, a test and a new start', async () => {
  const printer = switchOn({})
  expect(await print(printer, dishes)).toEqual(printed)
  printer.hang()
  expect(await print(printer, dishes)).toEqual(away)
  printer.switchOff()
  expect(await print(printer, dishes)).toEqual(away)
  await delay(12 * hour)
  printer.switchOn()
  printer.hang()
  for (let bill = 0; bill < 4; bill++) {
    // The four bills are an ordinary one, a test, the first after a new start and one an hour
    // later. The card is still the same, so not even the test makes silence count as printed.
    if (bill === 2) startHost()
    expect(await print(printer, dishes, { isTest: bill === 1 })).toEqual(away)
    await delay(hour)
  }
})

test('a printer that never answers may take the place of one that did', async () => {
  const former = switchOn({})
  expect(await print(former, dishes)).toEqual(printed)
  former.switchOff()
  // The new card tells the host that this is another printer, so the answers of the former one
  // don't count against its silence.
  const mute = switchOn(mutely, former.address)
  expect(await print(mute, dishes)).toEqual(printed)
  await delay(second)
  expect(mute.lines).toHaveLength(4)
})

test('behind a router, one that only confirms its slips is known by that, and one that never answers by a test', async () => {
  const follow = async (successor: Habits) => {
    const former = switchOn({ isRouted: true })
    expect(await print(former, dishes)).toEqual(printed)
    former.switchOff()
    return switchOn({ ...successor, isRouted: true }, former.address)
  }
  expect(await print(await follow({ ignores: ['status'] }), dishes)).toEqual(printed)

  const mute = await follow(mutely)
  // Without a card the host can't see the exchange, and silence at an address that used to answer
  // counts as a failure until a test has been printed.
  expect(await print(mute, dishes)).toEqual(away)
  expect(await print(mute, 'Test\n', { isTest: true })).toEqual(printed)
  expect(await print(mute, dishes)).toEqual(printed)
  await delay(second)
  // The whole paper is compared: the slip that was reported as "away" must not have left anything
  // on it.
  expect(mute.lines.join('\n')).toBe(`Test\n${dishes.trim()}`)
})

test('a docket whose line breaks while it prints says so on its repeat, and a printer that always breaks off gets it thrice', async () => {
  const printer = switchOn({ breaksOff: 1 })
  expect(await print(printer, dishes, { docket })).toEqual(printed)
  // The first copy is complete although its line broke at the first line of print, because the
  // printer still prints what it has taken.
  expect(printer.lines.join('\n')).toBe(`${dishes}REPRINTED\n${dishes.trim()}`)

  const broken = switchOn({ breaksOff: Infinity })
  expect(await print(broken, dishes, { docket })).toEqual(away)
  await delay(hour)
  const timesPrinted = () => broken.lines.filter((line) => line === 'Laksa').length
  expect(timesPrinted()).toBe(3)
  // The counter still holds the id of the docket handed over last. Printing again sets its
  // sendings back to 0, which allows three more: 3 + 3 = 6.
  printers.dockets.printAgain(`${slips}`)
  await delay(hour)
  expect(timesPrinted()).toBe(6)
})

test('an empty roll keeps no drawer shut, also when a docket has begun, and bills are told of', async () => {
  const printer = switchOn({})
  printer.loadPaper(2)
  // Not awaited, since the docket stays open until there is paper again. The drawer and the bill
  // have to get past it meanwhile.
  const onPaper = print(printer, dishes, { docket })
  await delay(second)
  expect(printer.lines).toHaveLength(2)
  const [drawer, bill] = [print(printer, escpos.kickDrawer), print(printer, 'Bill\n')]
  expect([await drawer, await bill]).toEqual([printed, { printed: false, trouble: 'paper' }])
  expect(printer.drawerOpenings).toBe(1)
  printer.loadPaper()
  expect(await onPaper).toEqual(printed)

  printer.loadPaper(0)
  expect(await print(printer, escpos.kickDrawer)).toEqual(printed)
  // Leaves time for a pulse sent twice to show up as a third opening.
  await delay(second)
  expect(printer.drawerOpenings).toBe(2)
})

test('a docket at whose middle the roll ends is on paper once', async () => {
  const habits: Habits[] = [
    {},
    { ignores: ['clear'] },
    { ignores: ['clear', 'done'] },
    { ignores: ['clear', 'status'] },
    { hangsUpAfter: 30 * second },
  ]
  const tryOut = async (habit: Habits) => {
    const printer = switchOn(habit)
    // Shows the host what this printer is able to answer before the roll runs out.
    expect(await print(printer, 'Test\n')).toEqual(printed)
    printer.loadPaper(2)
    const onPaper = print(printer, dishes, { docket })
    // Longer than both spans of patience together, so that the host has to deal with the halted
    // docket before the new roll comes.
    await delay(patience.printing + patience.trouble + second)
    printer.loadPaper()
    expect(await onPaper, JSON.stringify(habit)).toEqual(printed)
    // Two lines from the old roll and two from the new make up one docket. A second copy, or the
    // word REPRINTED, would fail here.
    expect(printer.lines.join('\n'), JSON.stringify(habit)).toBe(`Test\n${dishes.trim()}`)
  }
  await Promise.all(habits.map(tryOut))
})

test('wherever the line breaks, the next slip comes out whole, also from a host that was started again', async () => {
  // The values run from 0 to 250 and so include bytes that begin commands. A printer torn off
  // within the picture would take the next slip's first bytes for dots.
  const dots = Array.from({ length: 72 * 48 }, (_, at) => at % 251)
  const picture = [...escpos.raster(72, 48), ...dots]
  const code = [...escpos.qrFunction(0x50, [0x30, ...Buffer.from('x'.repeat(90))]), ...escpos.qrFunction(0x51, [0x30])]
  const bytes = [...escpos.initialize, ...Buffer.from('2 x '), ...picture, ...code, ...Buffer.from('no shrimp\n')]
  const whole = [...bytes, ...escpos.cut]
  const lastSlip = ({ prints }: EmulatedPrinter) => {
    // The cut that ends the last slip is passed over, as nothing comes after it. Without an
    // earlier cut the index is -1, and the slice begins at the first print.
    const lastCut = prints.findLastIndex(({ kind }, at) => kind === 'cut' && at < prints.length - 1)
    return prints.slice(lastCut + 1).map((print) => {
      if (print.kind === 'picture') return Buffer.from(print.bits, 'base64').equals(Buffer.from(dots))
      return print.kind === 'line' ? print.runs.map(({ text }) => text).join('') : print.kind
    })
  }
  const slip = ['2 x ', true, 'qr', 'no shrimp', 'cut']
  // Array.from drops the fraction of the length: 3650 bytes would give 36 printers, which break
  // off after 100, 200 and so on up to 3600.
  const everyHundredBytes = Array.from({ length: whole.length / 100 }, (_, nth) => (nth + 1) * 100)
  // Twelve places from byte 7 on, about the head of the picture, and twelve just behind its dots,
  // about the commands of the code.
  const withinCommands = Array.from({ length: 12 }, (_, at) => [at + 7, at + 8 + picture.length]).flat()

  const dockets = everyHundredBytes.map(async (breaksAfter) => {
    const printer = switchOn({ breaksAfter })
    expect(await print(printer, whole, { docket: { ...docket, printsAt: printer.address } })).toEqual(printed)
    // REPRINTED has to come first after a cut, so scraps of the torn copy must not share its piece
    // of paper.
    expect(lastSlip(printer), `after ${breaksAfter} bytes`).toEqual(['REPRINTED', ...slip])
  })
  await Promise.all(dockets)

  const torn = withinCommands.map((breaksAfter) => switchOn({ breaksAfter }))
  const bills = await Promise.all(torn.map((printer) => print(printer, whole)))
  // Bills aren't sent again by themselves as dockets are: each torn one is reported as unprinted.
  expect(new Set(bills.map(({ printed }) => printed))).toEqual(new Set([false]))
  // The new host hasn't seen the lines break, yet its first slip to each printer must come out
  // whole.
  startHost()
  const nextBills = torn.map(async (printer, at) => {
    expect(await print(printer, whole)).toEqual(printed)
    expect(lastSlip(printer), `after ${withinCommands[at]} bytes`).toEqual(slip)
  })
  await Promise.all(nextBills)
})
