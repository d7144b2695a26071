import { existsSync } from 'node:fs'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import { readOwnFile, writeOwnFile } from '../ownFile'
import { patience } from './slip'

/** What a printer may be asked: what troubles it, and to say when a slip is finished. Cheap ones know neither. */
export type Question = 'status' | 'done'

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
  /** Since when it leaves a question open that was once answered; for ever unless it was out of reach before. */
  private readonly silentSince = new Map<Question, number>()

  /** `answered` outlives the host; `onChange` stores it. */
  constructor(
    private readonly answered: Set<Question>,
    private readonly onChange: () => void,
  ) {}

  answers(question: Question): 'yes' | 'perhaps' | 'no' {
    if (this.answered.has(question)) return 'yes'
    return this.unknown.has(question) ? 'no' : 'perhaps'
  }

  hasAnswered(question: Question) {
    this.silentSince.set(question, Infinity)
    if (this.answered.has(question)) return
    this.answered.add(question)
    this.onChange()
  }

  /**
   * While a printer is out of reach, another model may be put in its place. If that one stays silent so long that staff
   * have heard of it and looked, it is got to know anew.
   */
  leavesOpen(question: Question) {
    const since = this.silentSince.get(question) ?? Date.now()
    this.silentSince.set(question, since)
    if (!this.answered.has(question) || Date.now() - since < patience.newModel) return
    this.answered.clear()
    this.onChange()
  }

  hasPrinted() {
    this.isTorn = false
    for (const question of ['status', 'done'] as const) {
      if (!this.answered.has(question)) this.unknown.add(question)
    }
  }

  wasOutOfReach() {
    this.unknown.clear()
    this.silentSince.clear()
  }
}

/**
 * Keeps in a file which questions each printer has ever answered. After a power cut host and printers start together:
 * a printer that is still silent then must not be taken for one that never speaks.
 */
export function rememberManners(file: string): (address: string) => Manners {
  const answered = new Map(Object.entries(readAnswered(file)).map(([address, known]) => [address, new Set(known)]))
  const store = () => {
    try {
      writeOwnFile(file, JSON.stringify(Object.fromEntries([...answered].map(([address, set]) => [address, [...set]]))))
    } catch (error) {
      console.error('What is known of the printers was not stored:', error)
    }
  }
  return (address) => {
    const known = answered.get(address) ?? new Set<Question>()
    answered.set(address, known)
    return new Manners(known, store)
  }
}

/** A damaged file costs what it knew, not the restaurant's printing. */
function readAnswered(file: string): Record<string, Question[]> {
  try {
    return existsSync(file) ? readOwnFile(file) : {}
  } catch (error) {
    console.error(error)
    return {}
  }
}
