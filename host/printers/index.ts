import { mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { PrinterTrouble, SlipOutcome, SlipToPrint, SlipWaits } from '../../src/common/hostCalls'
import { isBluetoothPrinter } from '../../src/common/printerAddress'
import { openNetwork, type Connection } from './connection'
import { Dockets } from './dockets'
import { openJournal } from './journal'
import { Lane } from './lane'
import { rememberManners } from './manners'
import { networkCardAt } from './networkCard'
import { openSerial } from './serialLine'

export interface PrinterSettings {
  /**
   * File that remembers which slips are on paper, so that a restart prints none of them again. Those beside it know the
   * dockets that wait, and the printers.
   */
  journal: string
  /** Serial lines of paired Bluetooth printers: `00:11:22:AA:BB:CC=/dev/rfcomm0,…`. */
  bluetoothPrinters?: string
  /** The app may ask for any address; the host connects only to one at which a printer can be. */
  isPrinterAddress(address: string): boolean
}

const rememberedSlips = 5000
/** So long a slip's outcome is kept for whoever has yet to ask. */
const outcomesKeptFor = 3_600_000
/** At its end the host waits this long for slips. The launcher ends it by force a little later. */
const timeToFinish = 10_000

/** A slip that prints at once or not at all. */
interface Passing {
  address: string
  outcome: SlipOutcome | null
}

/** All printers of the restaurant: one lane an address, shared by every device. */
export function createPrinters({ journal, bluetoothPrinters = '', isPrinterAddress }: PrinterSettings) {
  const serialLines = serialLinesFrom(bluetoothPrinters)
  const folder = dirname(journal)
  mkdirSync(folder, { recursive: true })
  const onPaper = openJournal(journal, rememberedSlips)
  const settled = new Set(onPaper.lines)
  const lanes = new Map<string, Lane>()
  const mannersOf = rememberManners(join(folder, 'printer-manners.json'))
  const passing = new Map<string, Passing>()
  const dockets = new Dockets(folder, laneTo, settle)

  /** The lane to a printer, or null if no printer can be at this address. */
  function laneTo(address: string): Lane | null {
    const key = normalized(address)
    const line = serialLines.get(key)
    if (!isPrinterAddress(address) || (isBluetoothPrinter(address) && !line)) return null
    const lane = lanes.get(key) ?? newLane(key, () => (line ? openSerial(line) : openNetwork(address)))
    lanes.set(key, lane)
    return lane
  }

  function newLane(address: string, open: () => Promise<Connection>): Lane {
    const manners = mannersOf(address)
    const meet = async () => {
      const connection = await open()
      manners.isBehind(await networkCardAt(address))
      return connection
    }
    return new Lane(meet, manners)
  }

  function settle(id: string) {
    settled.add(id)
    onPaper.add(id)
  }

  async function printNow({ id, address, bytes, isTest }: SlipToPrint): Promise<SlipOutcome> {
    const lane = laneTo(address)
    if (!lane) return { printed: false, trouble: 'address' }
    // Where its network card can be seen, that tells of another model. One that is silent all the same hangs.
    if (isTest && !(await networkCardAt(address))) lane.meetAnew()
    const trouble = await lane.print(Buffer.from(bytes, 'base64'))
    if (trouble) return { printed: false, trouble }
    settle(inPassing(id))
    return { printed: true }
  }

  return {
    /** Ends when a bill or a drawer is done with; a docket is seen through from here on. */
    async print(slip: SlipToPrint): Promise<void> {
      const { id, address, bytes, docket, until } = slip
      if (settled.has(docket ? id : inPassing(id))) return
      if (docket) return dockets.take(id, address, bytes, docket, until)
      if (passing.get(id)?.outcome === null) return
      // It was on its way while the line was cut. A drawer that opens by itself is worse than none.
      if (until && Date.now() > until) return
      const state: Passing = { address, outcome: null }
      passing.set(id, state)
      state.outcome = await printNow(slip)
      setTimeout(() => passing.get(id) === state && passing.delete(id), outcomesKeptFor).unref()
    },
    /** What became of a slip, or what holds it up. */
    stateOf(id: string): SlipOutcome | SlipWaits {
      const docket = dockets.stateOf(id)
      if (docket) return docket
      if (settled.has(id) || settled.has(inPassing(id))) return { printed: true }
      const slip = passing.get(id)
      if (slip) return slip.outcome ?? { waitsFor: laneTo(slip.address)?.trouble ?? null }
      // It came too late, or the host was started again after it had taken it.
      return { printed: false, trouble: 'host' }
    },
    dockets,
    hasBluetooth: () => serialLines.size > 0,
    /** Null if the printer can be connected to, and reports neither a fault nor missing paper. Some report nothing. */
    async troubleAt(address: string): Promise<PrinterTrouble | null> {
      const lane = laneTo(address)
      return lane ? lane.check() : 'address'
    },
    /**
     * Waits until the slips that the host has taken are printed. Those whose printer is in trouble are not waited for.
     */
    async finish(): Promise<void> {
      dockets.rest()
      const moving = [...lanes.values()].filter(({ trouble }) => !trouble)
      await Promise.race([Promise.all(moving.map(({ idle }) => idle)), delay(timeToFinish, undefined, { ref: false })])
    },
  }
}

/** How a slip that is no docket is noted: it must never pass for the docket with its id. */
const inPassing = (id: string) => `in passing ${id}`

export type Printers = ReturnType<typeof createPrinters>

function serialLinesFrom(setting: string): Map<string, string> {
  const pairs = setting
    .split(',')
    .filter(Boolean)
    .map((pair) => pair.split('=').map((part) => part.trim()))
  return new Map(pairs.map(([address, line]) => [normalized(address), line]))
}

/** Bluetooth addresses are written with ":" or "-", in either case. */
function normalized(address: string): string {
  return address.toUpperCase().replaceAll('-', ':')
}
