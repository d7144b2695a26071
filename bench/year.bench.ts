import { startWorld } from '../year/world'

const { MINUTES = '1', DAYS = '365', SEED } = process.env

export const name = `Years of restaurants that nobody has set up, for ${MINUTES} min`

/** `MINUTES=10 npm run bench -- year` plays new seeds; `SEED=7` begins with that one. */
export default async function run(report: (line: string) => void): Promise<void> {
  const end = performance.now() + Number(MINUTES) * 60_000
  const world = await startWorld()
  const totals: Record<string, number> = {}
  const broken: string[] = []
  for (let seed = Number(SEED ?? Math.floor(Math.random() * 1e6)); performance.now() < end; seed++) {
    const year = await world.play({ seed, days: Number(DAYS) })
    for (const [name, count] of Object.entries(year.tally)) totals[name] = (totals[name] ?? 0) + count
    if (year.broken) {
      broken.push(year.broken)
      for (const line of year.broken.split('\n')) report(line)
    }
    report(`seed ${seed}: ${tell(year.tally)}`)
  }
  await world.close()
  report(`in all: ${tell(totals)}`)
  if (broken.length) throw new Error(`In ${broken.length} restaurants something broke`)
}

const tell = (counts: Record<string, number>) =>
  Object.entries(counts)
    .map(([name, count]) => `${count.toLocaleString('en')} ${name}`)
    .join(', ')
