import { after } from '../../platform/timers'
import { CreateOrderSound } from '../../shared/orderSound'

/** An order's batch that waits for attention. */
export interface OrderSoundEntry {
  order_id: string
  itr: string
  /** How long its alert lasts, in milliseconds, from when it first sounds. */
  soundTime: number
}

type Batch = Pick<OrderSoundEntry, 'order_id' | 'itr'>

export type OrderAlerts = ReturnType<typeof createOrderAlerts>

/** The orders that wait, oldest first. The first one rings until it is answered or its time is over, then the next. */
export function createOrderAlerts(soundName: () => string) {
  let entries: OrderSoundEntry[] = []
  let endFirst: (() => void) | null = null
  let endSingle = () => {}

  const find = ({ order_id, itr }: Batch) => entries.find((entry) => entry.order_id === order_id && entry.itr === itr)

  function keep(waiting: OrderSoundEntry[]): void {
    const [first] = waiting
    const isSameFirst = first === entries[0]
    entries = waiting
    if (isSameFirst) return
    endFirst?.()
    endFirst = first ? ringFor(first) : null
  }

  function ringFor(entry: OrderSoundEntry): () => void {
    const stops = [after(entry.soundTime, () => playSoundFilter(entry)), CreateOrderSound(soundName(), true)]
    return () => stops.forEach((stop) => stop())
  }

  function playSoundFilter(batch: Batch): void {
    const leaving = find(batch)
    keep(entries.filter((entry) => entry !== leaving))
  }

  return {
    add: (entry: OrderSoundEntry): void => keep(find(entry) ? entries : [...entries, entry]),
    playSoundFilter,
    /** One sound, beside the alert of an order that may be ringing. */
    ringOnce(): void {
      endSingle()
      endSingle = CreateOrderSound(soundName(), false)
    },
    clear(): void {
      keep([])
      endSingle()
    },
  }
}
