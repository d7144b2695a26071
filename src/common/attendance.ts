interface Person {
  readonly user_id: string | null
  readonly hq_id: string | null
}

/** From a clock-in to its clock-out, or a record of another kind. */
interface Stay extends Person {
  readonly type: number | null
  readonly clock_in: number | null
  readonly clock_out: number | null
  readonly start_epoch: number | null
}

const clockRecord = 1

/** The stay that a staff member has begun and not yet ended; null for somebody who may clock in. */
export function openStay<T extends Stay>(records: readonly T[], { user_id, hq_id }: Person): T | null {
  const own = records.filter((each) => each.type === clockRecord && each.user_id === user_id && each.hq_id === hq_id)
  const newest = own.reduce<T | null>((last, next) => (startOf(next) >= startOf(last) ? next : last), null)
  return newest?.clock_in === 1 && newest.clock_out === 0 ? newest : null
}

const startOf = (stay: Stay | null) => stay?.start_epoch ?? 0
