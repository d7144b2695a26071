import { randomInt } from 'node:crypto'

const lifetime = 10 * 60_000
const triesPerMinute = 10
/** Letters and digits that look alike are left out. */
const alphabet = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'

export type Redeemed = 'accepted' | 'wrong' | 'too-many-tries'

/** Codes that let one new device in each: they live ten minutes, work once, and can't be found by trying. */
export function createPairingCodes(now: () => number = Date.now) {
  const expiries = new Map<string, number>()
  let wrongTries: { from: string; time: number }[] = []
  return {
    issue(): string {
      for (const [code, expiry] of expiries) if (expiry <= now()) expiries.delete(code)
      const code = Array.from({ length: 8 }, () => alphabet[randomInt(alphabet.length)]).join('')
      expiries.set(code, now() + lifetime)
      return `${code.slice(0, 4)}-${code.slice(4)}`
    },
    /** Tries are counted for each address: a guest who guesses doesn't keep the staff out. */
    redeem(typed: string, from: string): Redeemed {
      wrongTries = wrongTries.filter(({ time }) => time > now() - 60_000)
      if (wrongTries.filter((one) => one.from === from).length >= triesPerMinute) return 'too-many-tries'
      const code = typed.toUpperCase().replace(/[^A-Z0-9]/g, '')
      const expiry = expiries.get(code) ?? 0
      expiries.delete(code)
      if (expiry > now()) return 'accepted'
      wrongTries.push({ from, time: now() })
      return 'wrong'
    },
  }
}

export type PairingCodes = ReturnType<typeof createPairingCodes>
