import { existsSync } from 'node:fs'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import { readOwnFile, writeOwnFile } from '../ownFile'
import { isTrue, readAs, text, type Shape } from './readSlip'

/** What a printer may be asked: what troubles it, and to say when a slip is finished. Cheap ones know neither. */
const questions = ['status', 'done'] as const
export type Question = (typeof questions)[number]

/** What outlives the host. */
interface Known {
  /** The network card that was last at the printer's address. */
  card: string | null
  answered: Set<Question>
  isTorn: boolean
}

/**
 * What is known of a printer. "Doesn't answer now" and "has never answered" are two things: a question that was ever
 * answered must be answered again, and silence is a trouble.
 */
export class Manners {
  /** What was wrong when it was last heard. */
  trouble: PrinterTrouble | null = null
  /** Questions to which it said nothing while it printed a whole slip. */
  private readonly unknown = new Set<Question>()

  constructor(
    private readonly known: Known,
    private readonly store: () => void,
  ) {}

  /** The last slip was broken off: half of it may hang out of the printer, and half a command wait in it. */
  get isTorn() {
    return this.known.isTorn
  }

  set isTorn(isTorn) {
    if (isTorn === this.isTorn) return
    this.known.isTorn = isTorn
    this.store()
  }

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
    for (const question of questions) {
      if (!this.known.answered.has(question)) this.unknown.add(question)
    }
  }

  wasOutOfReach() {
    this.unknown.clear()
  }
}

/**
 * Keeps in a file which questions each printer has ever answered, and whether its last slip was broken off. After a power
 * cut host and printers start together: a printer that is still silent then must not be taken for one that never speaks.
 */
export function rememberManners(file: string): (address: string) => Manners {
  const printers = new Map<string, Known>()
  for (const [address, known] of Object.entries(readPrinters(file))) printers.set(address, readAs(knownShape, known))
  const store = () => {
    const listed = [...printers].map(([address, known]) => [address, { ...known, answered: [...known.answered] }])
    try {
      writeOwnFile(file, JSON.stringify(Object.fromEntries(listed)))
    } catch (error) {
      console.error('What is known of the printers was not stored:', error)
    }
  }
  return (address) => {
    const known = printers.get(address) ?? readAs(knownShape, null)
    printers.set(address, known)
    return new Manners(known, store)
  }
}

const knownShape: Shape<Known> = {
  card: (value) => text(value) || null,
  answered: (value) => new Set(([value].flat() as Question[]).filter((question) => questions.includes(question))),
  isTorn: isTrue,
}

/** A damaged file costs what it knew, not the restaurant's printing. */
function readPrinters(file: string): object {
  try {
    return (existsSync(file) && readOwnFile(file)) || {}
  } catch (error) {
    console.error(error)
    return {}
  }
}
