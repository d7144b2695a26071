import { appendFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { openConnection } from './connection'
import { printSlip, type Manners, type Outcome } from './slip'

export interface PrinterJob {
  /** The same slip keeps its id however often it is handed over. */
  id: string
  address: string
  bytes: Uint8Array
}

export interface PrinterSettings {
  /** File that remembers which slips are on paper, so that a restart prints none of them again. */
  journal: string
  /** Serial lines of paired Bluetooth printers by their address. */
  serialLines: Record<string, string>
}

const REMEMBERED_SLIPS = 5000

/** All printers of the restaurant: one lane an address, shared by every device. */
export function createPrinters({ journal, serialLines }: PrinterSettings) {
  mkdirSync(dirname(journal), { recursive: true })
  const printed = new Set(existsSync(journal) ? readFileSync(journal, 'utf8').split('\n').slice(-REMEMBERED_SLIPS) : [])
  writeFileSync(journal, [...printed].join('\n') + '\n')
  const underWay = new Map<string, Promise<Outcome>>()
  const lanes = new Map<string, Promise<unknown>>()
  const manners = new Map<string, Manners>()

  /** Slips for one printer go strictly one after another; other printers do not wait for it. */
  function inLane(address: string, work: () => Promise<Outcome>): Promise<Outcome> {
    const turn = (lanes.get(address) ?? Promise.resolve()).then(work)
    lanes.set(address, turn)
    void turn.finally(() => {
      if (lanes.get(address) === turn) lanes.delete(address)
    })
    return turn
  }

  async function deliver({ id, address, bytes }: PrinterJob): Promise<Outcome> {
    try {
      const connection = await openConnection(lineOf(address))
      try {
        const outcome = await printSlip(connection, bytes, mannersOf(address))
        if (outcome.printed) remember(id)
        return outcome
      } finally {
        await connection.close()
      }
    } catch (error) {
      return { printed: false, error: error instanceof Error ? error.message : String(error) }
    }
  }

  function mannersOf(address: string): Manners {
    const known = manners.get(address) ?? { answers: false }
    manners.set(address, known)
    return known
  }

  function remember(id: string) {
    printed.add(id)
    appendFileSync(journal, `${id}\n`)
  }

  function lineOf(address: string): string {
    const isBluetooth = /^([\da-f]{2}[:-]){5}[\da-f]{2}$/i.test(address)
    if (!isBluetooth) return address
    const line = serialLines[normalized(address)]
    if (!line) throw new Error(`No serial line for the Bluetooth printer ${address}`)
    return line
  }

  return {
    async print(job: PrinterJob): Promise<Outcome> {
      if (printed.has(job.id)) return { printed: true }
      const running = underWay.get(job.id)
      if (running) return running
      const outcome = inLane(job.address, () => deliver(job))
      underWay.set(job.id, outcome)
      return outcome.finally(() => underWay.delete(job.id))
    },
    hasBluetooth: () => Object.keys(serialLines).length > 0,
    /** A Bluetooth printer is there when its line opens. */
    async isReachable(address: string): Promise<boolean> {
      try {
        await (await openConnection(lineOf(address))).close()
        return true
      } catch {
        return false
      }
    },
  }
}

export type Printers = ReturnType<typeof createPrinters>

/** Reads `00:11:22:AA:BB:CC=/dev/rfcomm0,…`, the lines to which paired Bluetooth printers are bound. */
export function serialLinesFrom(setting = ''): Record<string, string> {
  const pairs = setting.split(',').filter(Boolean).map((pair) => pair.split('=').map((part) => part.trim()))
  return Object.fromEntries(pairs.map(([address, line]) => [normalized(address), line]))
}

/** Bluetooth addresses are written with ":" or "-", in either case. */
function normalized(address: string): string {
  return address.toUpperCase().replaceAll('-', ':')
}
