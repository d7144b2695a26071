import { readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { rename } from './rename.mjs'

/** Writes a file that only its owner may read: whole or not at all, on a full disk and in a power cut too. */
export function writeOwnFile(file: string, text: string): void {
  const draft = `${file}.new`
  writeFileSync(draft, text, { mode: 0o600, flush: true })
  rename(draft, file, 1000)
}

/** Deletes a file, on Windows also one that a virus scanner holds for a moment. */
export function removeOwnFile(file: string): void {
  // Only with "recursive" it is tried again.
  rmSync(file, { recursive: true, force: true, maxRetries: 3 })
}

/** Reads a JSON file of the data folder. Whoever puts half a copy back learns which file is broken. */
export function readOwnFile(file: string) {
  try {
    // Some editors on Windows put a mark in front that JSON doesn't know.
    return JSON.parse(readFileSync(file, 'utf8').replace(/^\ufeff/, ''))
  } catch (cause) {
    throw new Error(`${file} can't be read: ${(cause as Error).message}`, { cause })
  }
}

/** Between a note and its file, in milliseconds. A file that was made later is a copy that was put back. */
export const timeToNote = 2000

export function timeOfMaking(file: string): number {
  const { birthtimeMs, ctimeMs } = statSync(file)
  // Some disks don't know when a file was made, only when it was last touched.
  return birthtimeMs || ctimeMs
}
