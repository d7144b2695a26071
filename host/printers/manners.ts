import { existsSync } from 'node:fs'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import { readOwnFile, writeOwnFile } from '../ownFile'

/** What a printer may be asked: what troubles it, and to say when a slip is finished. Cheap ones know neither. */
export type Question = 'status' | 'done'

/** What outlives the host. */
interface Known {
  /** The network card that was last at the printer's address. */
  card: string | null
  answered: Set<Question>
}

/**
 * What is known of a printer. "Doesn't answer now" and "has never answered" are two things: a question that was ever
 * answered must be answered again, and silence is a trouble.
 */
export class Manners {
  /** What was wrong when it was last heard. */
  trouble: PrinterTrouble | null = null
  /** The last slip was broken off, and half of it may hang out of the printer. */
  isTorn = false
  /** Questions to which it said nothing while it printed a whole slip. */
  private readonly unknown = new Set<Question>()

  constructor(
    private readonly known: Known,
    private readonly store: () => void,
  ) {}

  answers(question: Question): 'yes' | 'perhaps' | 'no' {
    if (this.known.answered.has(question)) return 'yes'
    return this.unknown.has(question) ? 'no' : 'perhaps'
  }

  hasAnswered(question: Question) {
    if (this.known.answered.has(question)) return
    this.known.answered.add(question)
    this.store()
  }

  /** Silence never makes a printer mute that has answered. But another network card shows that another model is there. */
  isBehind(card: string | null) {
    if (!card || card === this.known.card) return
    if (this.known.card) this.forget()
    this.known.card = card
    this.store()
  }

  /** Another model stands there, or may do so. */
  forget() {
    this.known.answered.clear()
    this.unknown.clear()
    this.store()
  }

  hasPrinted() {
    this.isTorn = false
    for (const question of ['status', 'done'] as const) {
      if (!this.known.answered.has(question)) this.unknown.add(question)
    }
  }

  wasOutOfReach() {
    this.unknown.clear()
  }
}

/**
 * Keeps in a file which questions each printer has ever answered. After a power cut host and printers start together:
 * a printer that is still silent then must not be taken for one that never speaks.
 */
export function rememberManners(file: string): (address: string) => Manners {
  const printers = new Map<string, Known>()
  for (const [address, { card = null, answered = [] }] of Object.entries(readPrinters(file))) {
    printers.set(address, { card, answered: new Set(answered) })
  }
  const store = () => {
    const listed = [...printers].map(([address, { card, answered }]) => [address, { card, answered: [...answered] }])
    try {
      writeOwnFile(file, JSON.stringify(Object.fromEntries(listed)))
    } catch (error) {
      console.error('What is known of the printers was not stored:', error)
    }
  }
  return (address) => {
    const known = printers.get(address) ?? { card: null, answered: new Set() }
    printers.set(address, known)
    return new Manners(known, store)
  }
}

/** A damaged file costs what it knew, not the restaurant's printing. */
function readPrinters(file: string): Record<string, { card?: string | null; answered?: Question[] }> {
  try {
    return existsSync(file) ? readOwnFile(file) : {}
  } catch (error) {
    console.error(error)
    return {}
  }
}
