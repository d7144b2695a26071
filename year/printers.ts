import { PaperFeeder } from '../backend/printers/paper'
import type { HostCalls, SlipOutcome } from '../src/common/hostCalls'
import type { Machine } from './page/machine'

export interface PrintedSlip {
  id: string
  address: string
  /** Its lines, as the cook reads them. */
  lines: string[]
  docket: HostCalls['printSlip']['args']['docket']
}

/** The restaurant's printers, as the device host answers for them. They keep all that is on paper. */
export class Printers {
  readonly paper: PrintedSlip[] = []
  private readonly outcomes = new Map<string, SlipOutcome>()

  readonly call: Machine['callHost'] = async (name, args) => this.answers[name](args as never) as never

  private readonly answers: { [Name in keyof HostCalls]: (args: HostCalls[Name]['args']) => HostCalls[Name]['reply'] } =
    {
      ping: () => true,
      hasBluetooth: () => true,
      servedVersion: () => '1.0.0',
      isPrinterReachable: () => true,
      printSlip: ({ id, address, bytes, docket }) => {
        const known = this.outcomes.get(id)
        if (known) return known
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
