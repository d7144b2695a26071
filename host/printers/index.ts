import { appendFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { SlipOutcome } from '../../src/common/hostCalls'
import { determineConnectionType } from '../../src/common/printerAddress'
import { openNetwork, type Connection } from './connection'
import { openSerial } from './serialLine'
import { printSlip, type Manners } from './slip'

export interface PrinterJob {
  /** The same slip keeps its id however often it is handed over. */
  id: string
  address: string
  bytes: Uint8Array
}

export interface PrinterSettings {
  /** File that remembers which slips are on paper, so that a restart prints none of them again. */
  journal: string
  /** Serial lines of paired Bluetooth printers: `00:11:22:AA:BB:CC=/dev/rfcomm0,…`. */
  bluetoothPrinters?: string
  /** Windows name any address: only where a printer can be is one called. */
  isPrinterAddress(address: string): boolean
}

const rememberedSlips = 5000
const failuresKeptFor = 60_000
/** The launcher allows a little more before it ends the host for good. */
const timeToFinish = 10_000

/** All printers of the restaurant: one lane an address, shared by every device. */
export function createPrinters({ journal, bluetoothPrinters = '', isPrinterAddress }: PrinterSettings) {
  const serialLines = serialLinesFrom(bluetoothPrinters)
  mkdirSync(dirname(journal), { recursive: true })
  const printed = new Set(existsSync(journal) ? readFileSync(journal, 'utf8').split('\n').slice(-rememberedSlips) : [])
  writeFileSync(journal, [...printed].join('\n') + '\n')
  const underWay = new Map<string, Promise<SlipOutcome>>()
  const failures = new Map<string, SlipOutcome>()
  const lanes = new Map<string, Promise<void>>()
  const manners = new Map<string, Manners>()

  /** Slips for one printer go strictly one after another; other printers do not wait for it. */
  function inLane(address: string, work: () => Promise<void>) {
    const lane = normalized(address)
    const turn = (lanes.get(lane) ?? Promise.resolve()).then(work)
    lanes.set(lane, turn)
    void turn.then(() => {
      if (lanes.get(lane) === turn) lanes.delete(lane)
    })
  }

  /** The outcome is told before the printer has hung up: only the next slip in the lane waits for that. */
  async function deliver({ id, address, bytes }: PrinterJob, tell: (outcome: SlipOutcome) => void): Promise<void> {
    let connection: Connection | undefined
    try {
      connection = await open(address)
      const outcome = await printSlip(connection, bytes, mannersOf(address))
      if (outcome.printed) remember(id)
      tell(outcome)
      if (outcome.printed) await connection.close()
      else connection.abort()
    } catch (error) {
      connection?.abort()
      tell({ printed: false, error: error instanceof Error ? error.message : String(error) })
    }
  }

  async function open(address: string): Promise<Connection> {
    if (!isPrinterAddress(address)) throw new Error(`No printer can be at ${address}`)
    if (determineConnectionType(address) === 'network') return openNetwork(address)
    const line = serialLines.get(normalized(address))
    if (!line) throw new Error(`No serial line for the Bluetooth printer ${address}`)
    return openSerial(line)
  }

  function mannersOf(address: string): Manners {
    const known = manners.get(normalized(address)) ?? {}
    manners.set(normalized(address), known)
    return known
  }

  /** A full disk makes no printed slip unprinted. */
  function remember(id: string) {
    printed.add(id)
    try {
      appendFileSync(journal, `${id}\n`)
    } catch (error) {
      console.error('A printed slip was not noted:', error)
    }
  }

  function keepFailure(id: string, failure: SlipOutcome) {
    failures.set(id, failure)
    setTimeout(() => failures.delete(id), failuresKeptFor).unref()
  }

  return {
    async print(job: PrinterJob): Promise<SlipOutcome> {
      if (printed.has(job.id)) return { printed: true }
      const running = underWay.get(job.id)
      if (running) return running
      const printing = new Promise<SlipOutcome>((tell) => inLane(job.address, () => deliver(job, tell)))
      underWay.set(job.id, printing)
      const outcome = await printing
      underWay.delete(job.id)
      if (!outcome.printed) keepFailure(job.id, outcome)
      return outcome
    },
    /** What became of a slip, or becomes of it. */
    async outcomeOf(id: string): Promise<SlipOutcome> {
      if (printed.has(id)) return { printed: true }
      return underWay.get(id) ?? failures.get(id) ?? { printed: false, error: 'The device host was started again' }
    },
    hasBluetooth: () => serialLines.size > 0,
    /** A printer is there when its line opens; one that prints just now is not disturbed. */
    isReachable: (address: string) =>
      new Promise<boolean>((tell) =>
        inLane(address, async () => {
          const connection = await open(address).catch(() => null)
          tell(connection !== null)
          await connection?.close()
        }),
      ),
    /** Ends when the slips that have been taken are on paper, or will not be soon. */
    async finish(): Promise<void> {
      await Promise.race([Promise.all(lanes.values()), delay(timeToFinish, undefined, { ref: false })])
    },
  }
}

export type Printers = ReturnType<typeof createPrinters>

function serialLinesFrom(setting: string): Map<string, string> {
  const pairs = setting.split(',').filter(Boolean).map((pair) => pair.split('=').map((part) => part.trim()))
  return new Map(pairs.map(([address, line]) => [normalized(address), line]))
}

/** Bluetooth addresses are written with ":" or "-", in either case. */
function normalized(address: string): string {
  return address.toUpperCase().replaceAll('-', ':')
}
