import { EventEmitter } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startBackend } from '../backend/main'
import { Chance } from '../backend/sample/random'
import { freePorts } from '../e2e/system'
import { readSettings } from '../host/settings'
import { applySettings } from '../src/common/config'
import { setServerBack, setTime, takeOverDate } from './clock'
import { writeHistory, type Event } from './history'
import { inventHouse } from './house'
import { buildApp } from './page/build'
import { play } from './play'
import { openRestaurant } from './restaurant'
import type { Sentence } from './rules'
import { Server } from './server'
import { shrink } from './shrink'
import { tallyOf, type Tally } from './tally'

/** A Monday at midnight, in the week before a year ends. */
const beginning = new Date(2026, 11, 21).getTime() / 1000

export interface Year {
  seed: number
  days: number
  notYet?: readonly Sentence[]
  /** Milliseconds for finding out what matters in a history that breaks a sentence. */
  patience?: number
}

/** One server for many restaurants, whose years are played one after another. */
export async function startWorld() {
  // All pages share this process's connections to the server.
  EventEmitter.defaultMaxListeners = 0
  const giveDateBack = takeOverDate()
  const dataDir = mkdtempSync(join(tmpdir(), 'year-'))
  const port = await freePorts(8)
  const backend = await startBackend({ port, dataDir, printerPort: port + 2 })
  // Nobody pulls this server's plug.
  await backend.pool.query('alter system set fsync = off')
  await backend.pool.query('select pg_reload_conf()')
  const server = new Server(backend.pool, port + 7)
  applySettings(readSettings({ dataDir, backendPort: port + 7 }))
  const app = await buildApp()
  let restaurants = 0

  async function playOnce({ seed, days, notYet = [] }: Year, only?: readonly Event[]) {
    setTime(beginning * 1000)
    setServerBack(0)
    await server.recover()
    // Its clock has run ahead with the restaurant before.
    await backend.pool.query('delete from sync_runs')
    const chance = new Chance(seed)
    // Each run has a restaurant of its own at the server.
    const house = inventHouse(String(3000 + ++restaurants), chance)
    const history = only ?? writeHistory(house, chance, days, beginning)
    const restaurant = await openRestaurant(backend.pool, server, app, house)
    try {
      const { faults, events } = await play(restaurant, history, notYet)
      const happened = history.slice(0, events)
      return { faults, history: happened, tally: await tallyOf(restaurant, happened) }
    } finally {
      restaurant.close()
    }
  }

  return {
    /** Plays the year of a seed. If a sentence breaks, `broken` tells which, and the few events that it takes. */
    async play(year: Year): Promise<{ broken: string | null; tally: Tally }> {
      const { faults, history, tally } = await playOnce(year)
      if (!faults.length) return { broken: null, tally }
      const [{ sentence }] = faults
      const breaks = async (part: readonly Event[]) =>
        (await playOnce(year, part)).faults.some((fault) => fault.sentence === sentence)
      const causes = await shrink(history, breaks, year.patience ?? 60_000)
      const broken = [
        `SEED=${year.seed} DAYS=${year.days} plays it again`,
        ...faults.slice(0, 10).map((fault) => `${fault.sentence}: ${fault.record}`),
        `It takes ${causes.length} of ${history.length} events:`,
        ...causes.map(tell),
      ].join('\n')
      return { broken, tally }
    },
    async close(): Promise<void> {
      await server.close()
      await backend.close()
      rmSync(dataDir, { recursive: true, force: true })
      giveDateBack()
    },
  }
}

const tell = ({ at, what, device }: Event) =>
  `  ${new Date(at * 1000).toISOString().slice(0, 16)} ${what}${what === 'quiet' ? '' : ` at device ${device + 1}`}`
