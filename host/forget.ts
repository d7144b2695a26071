import { existsSync, mkdirSync, readdirSync, rmdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { rename } from './rename.mjs'

/**
 * The keys stay with the settings. The PINs in a database of one's own depend on them, and a start from the command line
 * may not know the DATABASE_URL that the service has. `port` names the start that is under way.
 */
const lasting = ['settings.json', 'secrets.json', 'port']

/** A virus scanner lets go of a file within that time, in milliseconds; the counter's window doesn't. */
const patience = 5000

/**
 * Deletes all data but the settings and keys, or none: half of it would be a restaurant's old orders, and no device that
 * may see them. Windows moves and deletes nothing that a program has open, so all of it first moves out of the way.
 */
export function forget(dataDir: string): void {
  const { leaving, gone } = placesIn(dataDir)
  const names = readdirSync(dataDir).filter((name) => !lasting.includes(name))
  mkdirSync(leaving)
  try {
    for (const name of names) rename(join(dataDir, name), join(leaving, name), patience)
    rename(leaving, gone, patience)
  } catch (cause) {
    const advice = "If the counter's window is open, close it and try again."
    throw new Error(`Nothing was deleted. ${advice}\n${(cause as Error).message}`, { cause })
  } finally {
    settle(dataDir)
  }
}

/** Brings back what had not moved away as a whole, also when that start was cut short, and deletes what had. */
export function settle(dataDir: string): void {
  const { leaving, gone } = placesIn(dataDir)
  if (existsSync(leaving)) {
    for (const name of readdirSync(leaving)) rename(join(leaving, name), join(dataDir, name), patience)
    rmdirSync(leaving)
  }
  try {
    rmSync(gone, { recursive: true, force: true, maxRetries: 3 })
  } catch (error) {
    console.error('Old data is deleted at the next start:', (error as Error).message)
  }
}

const placesIn = (dataDir: string) => ({ leaving: join(dataDir, 'leaving'), gone: join(dataDir, 'gone') })
