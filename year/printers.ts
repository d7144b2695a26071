import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PaperFeeder } from '../backend/printers/paper'
import { Dockets } from '../host/printers/dockets'
import type { Lane } from '../host/printers/lane'
import { patience } from '../host/printers/slip'
import { escpos } from '../src/common/escpos'
import type { HostCalls, PrinterTrouble, SlipOutcome, SlipToPrint, SlipWaits } from '../src/common/hostCalls'
import { now, speed } from './clock'
import type { Machine } from './page/machine'

export interface PrintedSlip {
  id: string
  address: string
  /** Its lines, as the cook reads them. */
  lines: string[]
  docket: SlipToPrint['docket']
}

/**
 * How a printer is for an hour. Where the line hangs, it prints, and the device hears so only when it asks again. One
 * that falls silent has printed and can't confirm it.
 */
const moods = ['fine', 'fine', 'fine', 'fine', 'fine', 'out of paper', 'line hangs', 'silent', 'falls silent'] as const

const troubles: { readonly [mood in (typeof moods)[number]]?: PrinterTrouble } = {
  'out of paper': 'paper',
  silent: 'away',
  'falls silent': 'away',
}

function moodOf(address: string): (typeof moods)[number] {
  const hour = `${address} ${Math.floor(now() / 3_600_000)}`
  return moods[[...hour].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 10_007, 7) % moods.length]
}

/** What a device hears that can't reach the host: it goes on asking. */
export const hostIsAway = () => Object.assign(new Error('The host does not answer'), { code: 'host-away' })

/** The restaurant's printers, and the host's own way of seeing dockets through. They keep all that is on paper. */
export class Printers {
  readonly paper: PrintedSlip[] = []
  private readonly folder = mkdtempSync(join(tmpdir(), 'year-printers-'))
  private readonly outcomes = new Map<string, SlipOutcome>()
  /** Dockets that may still come onto paper, as they were handed over last. */
  private readonly waiting = new Map<string, SlipToPrint>()
  private readonly dockets: Dockets

  constructor() {
    patience.retry = 2000 / speed
    this.dockets = new Dockets(this.folder, this.laneTo, (id) => {
      this.outcomes.set(id, { printed: true })
      // The kitchen may have to read of a change once more.
      if (this.waiting.get(id)?.docket?.changes === undefined) this.waiting.delete(id)
    })
  }

  /** Whether the host still tries to print some docket. */
  get areBusy(): boolean {
    return [...this.waiting.keys()].some((id) => 'waitsFor' in this.stateOf(id))
  }

  readonly call: Machine['callHost'] = async (name, args) => {
    const fresh = slipsIn(name, args).filter(({ id }) => !this.outcomes.has(id) && !this.waiting.has(id))
    const answer = this.answers[name](args as never)
    if (fresh.some(({ address }) => moodOf(address) === 'line hangs')) {
      await new Promise((resolve) => setTimeout(resolve, 10_000 / speed))
      throw hostIsAway()
    }
    return answer as never
  }

  close(): void {
    this.dockets.rest()
    rmSync(this.folder, { recursive: true, force: true })
  }

  private readonly answers: { [Name in keyof HostCalls]: (args: HostCalls[Name]['args']) => HostCalls[Name]['reply'] } =
    {
      ping: () => true,
      hasBluetooth: () => true,
      servedVersion: () => '1.0.0',
      isPrinterReachable: () => true,
      printerTrouble: () => null,
      printSlip: (slip) => {
        const { id, address, bytes, docket, until } = slip
        if (this.outcomes.has(id)) return this.stateOf(id)
        if (docket) {
          this.waiting.set(id, slip)
          this.dockets.take(id, address, bytes, docket, until)
        } else {
          const trouble = this.print(slip, Buffer.from(bytes, 'base64'))
          this.outcomes.set(id, trouble ? { printed: false, trouble } : { printed: true })
        }
        return this.stateOf(id)
      },
      printDockets: ({ dockets }) => dockets.map(this.answers.printSlip),
      slipOutcome: ({ id }) => this.stateOf(id),
      lostDockets: () => this.dockets.lost,
      printAgain: ({ id }) => (this.dockets.printAgain(id), null),
      strikeOff: ({ id, docket }) => (this.dockets.strikeOff(id, docket), null),
      callOff: ({ ids }) => (this.dockets.callOff(ids), null),
      moveCounter: ({ counterId, address }) => (this.dockets.moveCounter(counterId, address), null),
    }

  private stateOf = (id: string): SlipOutcome | SlipWaits =>
    this.dockets.stateOf(id) ?? this.outcomes.get(id) ?? { printed: false, trouble: 'host' }

  private laneTo = (address: string): Lane => {
    const lane: Pick<Lane, 'trouble' | 'print'> = {
      trouble: troubles[moodOf(address)] ?? null,
      print: async (sent, wish) => {
        const bytes = Buffer.from(sent)
        const own = bytes.subarray(bytes.lastIndexOf(Buffer.from(escpos.initialize))).toString('base64')
        const slip = [...this.waiting.values()].findLast((each) => each.bytes === own)!
        return this.print({ ...slip, address }, bytes, wish!.begin)
      },
    }
    return lane as Lane
  }

  /** Gives the trouble of which the host hears. */
  private print({ id, address, docket }: SlipToPrint, bytes: Uint8Array, begin = () => true): PrinterTrouble | null {
    const mood = moodOf(address)
    const trouble = troubles[mood] ?? null
    if (trouble && mood !== 'falls silent') return trouble
    if (!begin()) return 'late'
    const lines = linesOf(bytes)
    // The cook takes it for the one that is there already.
    if (lines.includes('REPRINTED')) this.takeAway(id)
    this.paper.push({ id, address, lines, docket })
    return trouble
  }

  private takeAway(id: string): void {
    const place = this.paper.findIndex((slip) => slip.id === id)
    if (place >= 0) this.paper.splice(place, 1)
  }
}

function slipsIn(name: keyof HostCalls, args: unknown): readonly SlipToPrint[] {
  if (name === 'printDockets') return (args as HostCalls['printDockets']['args']).dockets
  return name === 'printSlip' ? [args as SlipToPrint] : []
}

function linesOf(bytes: Uint8Array): string[] {
  const lines: string[] = []
  const feeder = new PaperFeeder(
    (print) => print.kind === 'line' && lines.push(print.runs.map(({ text }) => text).join('')),
    () => {},
  )
  feeder.feed(bytes)
  return lines
}
