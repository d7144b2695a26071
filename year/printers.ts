import { PaperFeeder } from '../backend/printers/paper'
import type { HostCalls, PrinterTrouble, SlipOutcome, SlipToPrint } from '../src/common/hostCalls'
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
 * How a printer is for an hour. Where the line hangs, it prints, and the device hears so only when it asks again. One that falls silent has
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
  private readonly lost = new Map<string, { slip: SlipToPrint; trouble: PrinterTrouble; since: number }>()

  readonly call: Machine['callHost'] = async (name, args) => {
    const slip = name === 'printSlip' ? (args as SlipToPrint) : null
    const isAnswerLost = slip && !this.outcomes.has(slip.id) && moodOf(slip.address) === 'line hangs'
    const answer = this.answers[name](args as never)
    if (isAnswerLost) {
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
      printerTrouble: () => null,
      printSlip: (slip) => {
        const lost = this.lost.get(slip.id)
        if (lost) lost.slip = slip
        const known = this.outcomes.get(slip.id)
        return known && (known.printed || lost) ? known : this.print(slip)
      },
      slipOutcome: ({ id }) => this.outcomes.get(id) ?? { printed: false, trouble: 'host' },
      lostDockets: () =>
        [...this.lost.values()].map(({ slip: { id, docket }, trouble, since }) => {
          return { ...docket!, id, trouble, lostFor: now() - since }
        }),
      printAgain: ({ id }) => {
        const lost = this.lost.get(id)
        if (lost) this.print(lost.slip)
        return null
      },
      strikeOff: ({ id }) => {
        this.lost.delete(id)
        this.outcomes.set(id, { printed: true })
        return null
      },
      moveCounter: ({ counterId, address }) => {
        for (const { slip } of this.lost.values()) if (slip.docket!.printsAt === counterId) slip.address = address
        return null
      },
    }

  private print(slip: SlipToPrint): SlipOutcome {
    const { id, address, bytes, docket } = slip
    const trouble = troubles[moodOf(address)]
    const isPrinted = !trouble || moodOf(address) === 'falls silent'
    if (isPrinted) {
      this.paper.push({ id, address, lines: linesOf(Buffer.from(bytes, 'base64')), docket, isConfirmed: !trouble })
    }
    this.lost.delete(id)
    // A docket has waited in vain by then.
    if (trouble && docket) this.lost.set(id, { slip, trouble, since: now() })
    const outcome: SlipOutcome = trouble ? { printed: false, trouble } : { printed: true }
    this.outcomes.set(id, outcome)
    return outcome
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
