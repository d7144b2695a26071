import { appendFileSync, existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { DocketTag, SlipOutcome, SlipWaits } from '../../src/common/hostCalls'
import { isBluetoothPrinter } from '../../src/common/printerAddress'
import { openNetwork, type Connection } from './connection'
import { Dockets, replaces } from './dockets'
import { Lane } from './lane'
import { rememberManners } from './manners'
import { networkCardAt } from './networkCard'
import { openSerial } from './serialLine'

export interface PrinterJob {
  /** The same slip keeps its id however often it is handed over. */
  id: string
  address: string
  bytes: Uint8Array
  docket?: DocketTag
}

export interface PrinterSettings {
  /** File that remembers which slips are on paper, so that a restart prints none of them again. */
  journal: string
  /** Serial lines of paired Bluetooth printers: `00:11:22:AA:BB:CC=/dev/rfcomm0,…`. */
  bluetoothPrinters?: string
  /** The app may ask for any address; the host connects only to one at which a printer can be. */
  isPrinterAddress(address: string): boolean
}

const rememberedSlips = 5000
/** So long a failed slip's cause is kept, for a tablet that was asleep when it failed. */
const failuresKeptFor = 3_600_000
/** At its end the host waits this long for slips. The launcher ends it by force a little later. */
const timeToFinish = 10_000

/** All printers of the restaurant: one lane an address, shared by every device. */
export function createPrinters({ journal, bluetoothPrinters = '', isPrinterAddress }: PrinterSettings) {
  const serialLines = serialLinesFrom(bluetoothPrinters)
  mkdirSync(dirname(journal), { recursive: true })
  const printed = new Set(existsSync(journal) ? readFileSync(journal, 'utf8').split('\n').slice(-rememberedSlips) : [])
  writeFileSync(journal, [...printed].join('\n') + '\n')
  const underWay = new Map<string, { job: PrinterJob; outcome: Promise<SlipOutcome> }>()
  const failures = new Map<string, { outcome: SlipOutcome; docket?: DocketTag }>()
  const lanes = new Map<string, Lane>()
  const mannersOf = rememberManners(join(dirname(journal), 'printer-manners.json'))
  const dockets = new Dockets()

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

  async function deliver({ id, address, bytes, docket }: PrinterJob): Promise<SlipOutcome> {
    const lane = laneTo(address)
    if (!lane) return { printed: false, trouble: 'address' }
    const trouble = docket ? await dockets.print(lane, bytes, docket) : (await lane.print(bytes)).trouble
    if (trouble) return { printed: false, trouble }
    remember(id)
    if (docket?.isByHand) replaceFailed(docket)
    return { printed: true }
  }

  /** Its counter was given another printer while the docket waited. */
  async function deliverElsewhere(waiting: PrinterJob, moved: PrinterJob): Promise<SlipOutcome> {
    return (await dockets.callOff(waiting.docket!)) ? { printed: true } : deliver(moved)
  }

  /** A full disk is no reason to call a printed slip unprinted. */
  function remember(id: string) {
    printed.add(id)
    try {
      appendFileSync(journal, `${id}\n`)
    } catch (error) {
      console.error('A printed slip was not noted:', error)
    }
  }

  /** Devices that still show one of these dockets as not printed learn that the kitchen has it. */
  function replaceFailed(byHand: DocketTag) {
    for (const failure of failures.values()) {
      if (failure.docket && replaces(byHand, failure.docket)) failure.outcome = { printed: false, trouble: 'replaced' }
    }
  }

  function keepFailure({ id, docket }: PrinterJob, outcome: SlipOutcome) {
    failures.set(id, { outcome, docket })
    setTimeout(() => failures.delete(id), failuresKeptFor).unref()
  }

  return {
    async print(job: PrinterJob): Promise<SlipOutcome> {
      if (printed.has(job.id)) return { printed: true }
      const running = underWay.get(job.id)
      const hasMoved = running?.job.docket && running.job.address !== job.address
      if (running && !hasMoved) return running.outcome
      const delivery = running ? deliverElsewhere(running.job, job) : deliver(job)
      underWay.set(job.id, { job, outcome: delivery })
      const outcome = await delivery
      if (underWay.get(job.id)?.outcome !== delivery) return outcome
      underWay.delete(job.id)
      if (!outcome.printed) keepFailure(job, outcome)
      return outcome
    },
    /** What became of a slip, or what holds it up. */
    stateOf(id: string): SlipOutcome | SlipWaits {
      if (printed.has(id)) return { printed: true }
      const job = underWay.get(id)?.job
      if (job) return { waitsFor: laneTo(job.address)?.trouble ?? null }
      // If nothing is known of the slip, the host was started again after it had taken it.
      return failures.get(id)?.outcome ?? { printed: false, trouble: 'host' }
    },
    hasBluetooth: () => serialLines.size > 0,
    /** True if the printer can be connected to, and reports neither a fault nor missing paper. Some report nothing. */
    isReachable: async (address: string) => (await laneTo(address)?.isReady()) ?? false,
    /**
     * Waits until the slips that the host has taken are printed. Those whose printer is in trouble are not waited for.
     */
    async finish(): Promise<void> {
      const moving = [...underWay.values()].filter(({ job }) => !laneTo(job.address)?.trouble)
      const moved = [...lanes.values()].filter(({ trouble }) => !trouble)
      await Promise.race([
        Promise.all([...moving.map(({ outcome }) => outcome), ...moved.map(({ idle }) => idle)]),
        delay(timeToFinish, undefined, { ref: false }),
      ])
    },
  }
}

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
