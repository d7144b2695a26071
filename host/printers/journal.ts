import { appendFileSync, existsSync, readFileSync } from 'node:fs'
import { writeOwnFile } from '../ownFile'

export interface Journal {
  /** What earlier runs have noted. */
  readonly lines: readonly string[]
  add(line: string): void
}

/** A file of which the newest `most` lines outlive the host. A line more costs the same however many there are. */
export function openJournal(file: string, most: number): Journal {
  const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n').filter(Boolean).slice(-most) : []
  noting(() => writeOwnFile(file, lines.map((line) => `${line}\n`).join('')))
  return { lines, add: (line) => noting(() => appendFileSync(file, `${line}\n`)) }
}

/** A full disk is no reason to call a printed slip unprinted, or to print none after a new start. */
function noting(write: () => void) {
  try {
    write()
  } catch (error) {
    console.error('What is printed was not noted:', error)
  }
}
