import { renameSync, writeFileSync } from 'node:fs'

/** Writes a file that only its owner may read: whole or not at all, on a full disk and in a power cut too. */
export function writeOwnFile(file: string, text: string): void {
  const draft = `${file}.new`
  writeFileSync(draft, text, { mode: 0o600, flush: true })
  renameSync(draft, file)
}
