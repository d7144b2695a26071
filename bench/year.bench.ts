import { fork } from 'node:child_process'
import { availableParallelism } from 'node:os'
import type { Tally } from '../year/tally'
import { startWorld } from '../year/world'

const { MINUTES = '1', DAYS = '365', SEED, STRIDE } = process.env
const first = Number(SEED ?? Math.floor(Math.random() * 1e6))

export const name = `Years of restaurants that nobody has set up, for ${MINUTES} min`

/** What a process tells of each year that it has played. */
interface Played {
  seed: number
  broken: string | null
  tally: Tally
}

/** `MINUTES=10 npm run bench -- year` plays new seeds on all cores; `SEED=7` begins with that one. */
export default async function run(report: (line: string) => void): Promise<void> {
  if (process.send) return playYears((year) => process.send!(year))
  const totals: Record<string, number> = { restaurants: 0 }
  let broken = 0
  const hear = (year: Played) => {
    totals.restaurants++
    for (const [name, count] of Object.entries(year.tally)) totals[name] = (totals[name] ?? 0) + count
    if (year.broken) broken++
    for (const line of year.broken?.split('\n') ?? []) report(line)
    report(`seed ${year.seed}: ${tell(year.tally)}`)
  }
  // Each has a database server beside it.
  const players = Math.ceil(availableParallelism() / 2)
  const failures = await Promise.all(Array.from({ length: players }, (_, place) => playBeside(place, players, hear)))
  report(`in all: ${tell(totals)}`)
  if (broken) throw new Error(`In ${broken} restaurants something broke`)
  if (failures.some(Boolean)) throw new Error('A year came to no end')
}

/** Runs this benchmark in a process of its own. Resolves with its exit code. */
const playBeside = (place: number, stride: number, hear: (year: Played) => void) =>
  new Promise<number | null>((resolve) => {
    // Like test files that run side by side, they look for free ports in different thousands.
    const env = { ...process.env, SEED: String(first + place), STRIDE: String(stride), VITEST_POOL_ID: String(place) }
    const player = fork(process.argv[1], ['year'], { env, stdio: ['ignore', 'ignore', 'inherit', 'ipc'] })
    player.on('message', hear)
    player.on('exit', resolve)
  })

async function playYears(send: (year: Played) => void): Promise<void> {
  const world = await startWorld()
  const end = performance.now() + Number(MINUTES) * 60_000
  for (let seed = first; performance.now() < end; seed += Number(STRIDE)) {
    send({ seed, ...(await world.play({ seed, days: Number(DAYS) })) })
  }
  await world.close()
}

const tell = (counts: Record<string, number>) =>
  Object.entries(counts)
    .map(([name, count]) => `${count.toLocaleString('en')} ${name}`)
    .join(', ')
