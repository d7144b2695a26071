import { PaperFeeder } from '../backend/printers/paper'
import type { HostCalls, SlipOutcome } from '../src/common/hostCalls'
import { now, speed } from './clock'
import type { Machine } from './page/machine'

export interface PrintedSlip {
  id: string
  address: string
  /** Its lines, as the cook reads them. */
  lines: string[]
  docket: HostCalls['printSlip']['args']['docket']
}

/** How a printer is for an hour. Where the line hangs, it prints and the device never hears so. */
const moods = ['fine', 'fine', 'fine', 'fine', 'fine', 'out of paper', 'line hangs'] as const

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
        // It has waited for a new roll in vain.
        if (moodOf(address) === 'out of paper') {
          this.outcomes.set(id, { printed: false, trouble: 'paper' })
          return { printed: false, trouble: 'paper' }
        }
        this.paper.push({ id, address, lines: linesOf(Buffer.from(bytes, 'base64')), docket })
        this.outcomes.set(id, { printed: true })
        return { printed: true }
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
