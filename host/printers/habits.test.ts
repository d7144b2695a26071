import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { escpos } from '../../src/common/escpos'
import type { DocketTag, PrinterTrouble } from '../../src/common/hostCalls'
import { EmulatedPrinter, type Habits } from './emulatedPrinter'
import { createPrinters, type Printers } from './index'
import { patience } from './slip'

let printers: Printers
let journal: string

beforeEach(() => {
  Object.assign(patience, {
    status: { yes: 1000, perhaps: 200, no: 150 },
    poll: 40,
    unconfirmed: { tellsTroubles: 200, tellsNothing: 0, isNew: 1000 },
    trouble: 400,
    printing: 1500,
    newModel: 600_000,
  })
  journal = join(mkdtempSync(join(tmpdir(), 'printers-')), 'printed')
  startHost()
})

const startHost = () => (printers = createPrinters({ journal, isPrinterAddress: () => true }))

async function switchOn(habits: Habits): Promise<EmulatedPrinter> {
  const printer = await new EmulatedPrinter(habits).switchOn()
  onTestFinished(() => printer.close())
  return printer
}

let slips = 0
const print = ({ address }: EmulatedPrinter, bytes: string | readonly number[], docket?: DocketTag) =>
  printers.print({
    docket,
    id: `${++slips}`,
    address,
    bytes: typeof bytes === 'string' ? Buffer.from(bytes) : Uint8Array.from(bytes),
  })

const dishes = 'Nasi Lemak\nSatay\nTeh Tarik\nLaksa\n'
const longBill = `${'x'.repeat(40)}\n`.repeat(40)
const printed = { printed: true }

const kitchenTag: DocketTag = { orderId: 'o1', printId: 'p1', isByHand: false }

const mutely: Habits = { ignores: ['status', 'done', 'clear', 'pulse'] }

/** Each printer gets four slips, and the roll ends within the third. What must be reported of that and of the fourth? */
const kinds: Record<string, [Habits, PrinterTrouble | null]> = {
  'answers everything': [{}, 'paper'],
  'reports its state by itself': [{ reports: true }, 'paper'],
  'is silent at first': [{ wakesAfter: 300 }, 'paper'],
  'says XOFF and XON': [{ pauses: true }, 'paper'],
  'tells its troubles but never the end of a slip': [{ ignores: ['done'] }, 'paper'],
  'tells only the end of a slip': [{ ignores: ['status'] }, 'fault'],
  'says nothing but XOFF and XON': [{ ...mutely, pauses: true }, 'fault'],
  'says nothing': [mutely, null],
}

test('a slip counts as printed if its printer has confirmed it, or has never been able to confirm anything', async () => {
  const tryOut = async ([name, [habits]]: [string, [Habits, unknown]]) => {
    const printer = await switchOn(habits)
    const outcomes = [await print(printer, dishes), await print(printer, dishes)]
    // Whoever is believed may still be printing.
    await expect.poll(() => printer.lines, { message: name, timeout: 5000 }).toHaveLength(8)
    printer.loadPaper(2)
    return [name, [...outcomes, await print(printer, dishes), await print(printer, dishes)]]
  }
  const expected = Object.entries(kinds).map(([name, [, trouble]]) => {
    const outcome = trouble ? { printed: false, trouble } : printed
    return [name, [printed, printed, outcome, outcome]]
  })
  expect(await Promise.all(Object.entries(kinds).map(tryOut))).toEqual(expected)
})

test('a bill longer than its printer takes at once is on paper whole, or told as unprinted', async () => {
  const printer = await switchOn({ room: 200 })
  expect(await print(printer, longBill)).toEqual(printed)
  expect(printer.lines).toHaveLength(40)
  printer.loadPaper(20)
  expect(await print(printer, longBill)).toEqual({ printed: false, trouble: 'away' })
  printer.loadPaper()
  expect(await print(printer, dishes)).toEqual(printed)
})

test('a printer that never answers may take the place of one that did', async () => {
  const former = await switchOn({})
  expect(await print(former, dishes)).toEqual(printed)
  await former.switchOff()
  expect(await print(former, dishes)).toEqual({ printed: false, trouble: 'away' })

  const mute = await new EmulatedPrinter(mutely).switchOn(former.port)
  onTestFinished(() => mute.close())
  expect(await print(mute, dishes)).toEqual({ printed: false, trouble: 'away' })
  patience.newModel = 0
  expect(await print(mute, dishes)).toEqual(printed)
  await expect.poll(() => mute.lines).toHaveLength(4)
})

test('a printer that has answered and then hangs has printed nothing since, after a restart of the host neither', async () => {
  const printer = await switchOn({})
  expect(await print(printer, dishes)).toEqual(printed)
  printer.hang()
  for (let bill = 0; bill < 4; bill++) {
    if (bill === 2) startHost()
    expect(await print(printer, dishes)).toEqual({ printed: false, trouble: 'away' })
  }
})

test('an empty roll keeps no drawer shut, also when a docket has begun, and bills are told of', async () => {
  const printer = await switchOn({})
  printer.loadPaper(2)
  const docket = print(printer, dishes, kitchenTag)
  await expect.poll(() => printer.lines).toHaveLength(2)
  const [drawer, bill] = [print(printer, escpos.kickDrawer), print(printer, 'Bill\n')]
  expect([await drawer, await bill]).toEqual([printed, { printed: false, trouble: 'paper' }])
  await expect.poll(() => printer.drawerOpenings).toBe(1)
  printer.loadPaper()
  expect(await docket).toEqual(printed)

  printer.loadPaper(0)
  expect(await print(printer, escpos.kickDrawer)).toEqual(printed)
  await expect.poll(() => printer.drawerOpenings).toBe(2)
})

test('a docket at whose middle the roll ends is on paper once', async () => {
  const habits: Habits[] = [
    {},
    { ignores: ['clear'] },
    { ignores: ['clear', 'done'] },
    { ignores: ['clear', 'status'] },
    { hangsUpAfter: 1500 },
  ]
  const tryOut = async (habit: Habits) => {
    const printer = await switchOn(habit)
    expect(await print(printer, 'Test\n')).toEqual(printed)
    printer.loadPaper(2)
    const docket = print(printer, dishes, kitchenTag)
    await delay(patience.printing + patience.trouble + 400)
    printer.loadPaper()
    expect(await docket, JSON.stringify(habit)).toEqual(printed)
    expect(printer.lines.join('\n'), JSON.stringify(habit)).toBe(`Test\n${dishes.trim()}`)
  }
  await Promise.all(habits.map(tryOut))
})
