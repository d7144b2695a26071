import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Sentence } from './rules'
import { startWorld } from './world'

/** Sentences that today's app doesn't keep. */
const notYet: Sentence[] = []

const { SEED, DAYS = '6' } = process.env
const seeds = SEED ? [Number(SEED)] : [1, 2, 3]

let world: Awaited<ReturnType<typeof startWorld>>
// Building the app takes long on a busy machine; that is no fault.
beforeAll(async () => void (world = await startWorld()), 300_000)
afterAll(() => world?.close())

test.each(seeds)(
  'in the restaurant of seed %i all that must hold holds',
  { timeout: Number(DAYS) * 50_000 },
  async (seed) => {
    const { broken } = await world.play({ seed, days: Number(DAYS), notYet: SEED ? [] : notYet })
    // Reports shorten the value, not the message.
    expect(broken, broken ?? '').toBeNull()
  },
)
