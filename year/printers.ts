import { PaperFeeder } from '../backend/printers/paper'
import type { HostCalls, PrinterTrouble, SlipOutcome } from '../src/common/hostCalls'
import { now, speed } from './clock'
import type { Machine } from './page/machine'

export interface PrintedSlip {
  id: string
  address: string
  /** Its lines, as the cook reads them. */
  lines: string[]
  docket: HostCalls['printSlip']['args']['docket']
  /** Otherwise staff are told that it isn't printed, and may print it again. */
  isConfirmed: boolean
}

/**
 * How a printer is for an hour. Where the line hangs, it prints and the device never hears so. One that falls silent has
 * printed and can't confirm it, so it counts as away.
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

/** The restaurant's printers, as the device host answers for them. They keep all that is on paper. */
export class Printers {
  readonly paper: PrintedSlip[] = []
  private readonly outcomes = new Map<string, SlipOutcome>()

  readonly call: Machine['callHost'] = async (name, args) => {
    const answer = this.answers[name](args as never)
    if (name === 'printSlip' && moodOf((args as PrintedSlip).address) === 'line hangs') {
      await new Promise((resolve) => setTimeout(resolve, 10_000 / speed))
      throw new Error('The host does not answer')
    }
    return answer as never
  }

  private readonly answers: { [Name in keyof HostCalls]: (args: HostCalls[Name]['args']) => HostCalls[Name]['reply'] } =
    {
      ping: () => true,
      hasBluetooth: () => true,
      servedVersion: () => '1.0.0',
      isPrinterReachable: () => true,
      printSlip: ({ id, address, bytes, docket }) => {
        const known = this.outcomes.get(id)
        if (known?.printed) return known
        const trouble = troubles[moodOf(address)]
        const isPrinted = !trouble || moodOf(address) === 'falls silent'
        const lines = linesOf(Buffer.from(bytes, 'base64'))
        if (isPrinted) this.paper.push({ id, address, lines, docket, isConfirmed: !trouble })
        this.outcomes.set(id, trouble ? { printed: false, trouble } : { printed: true })
        // The device asks later, and hears then that the slip has waited in vain.
        return trouble ? { waitsFor: trouble } : { printed: true }
      },
      slipOutcome: ({ id }) => this.outcomes.get(id) ?? { printed: false, trouble: 'host' },
    }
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
