import { setTimeout as pause } from 'node:timers/promises'

/** Looks again and again until there is something, half a minute at most. */
export async function until<T>(awaited: string, look: () => Promise<T | undefined | false>): Promise<T> {
  for (let tries = 0; tries < 300; tries++) {
    const found = await look()
    if (found) return found
    await pause(100)
  }
  throw new Error(`Waited in vain for ${awaited}`)
}
