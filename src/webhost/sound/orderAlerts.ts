import { JITSU_EVENTS, jitsuEvent } from '../../analytics'
import { device } from '../../platform/device'
import { reportFailure } from '../../platform/reportFailure'
import { playSound, stopSound } from '../../platform/sound'
import { after } from '../../platform/timers'

/** An order's batch that waits for attention. */
export interface OrderSoundEntry {
  order_id: string
  itr: string
  /** How long its alert lasts, in milliseconds, from when it first sounds. */
  soundTime: number
}

type Batch = Pick<OrderSoundEntry, 'order_id' | 'itr'>

export type OrderAlerts = ReturnType<typeof createOrderAlerts>

/** The orders that wait, oldest first. Only the first one sounds, and it sounds anew whenever the list changes. */
export function createOrderAlerts(soundName: () => string) {
  let entries: OrderSoundEntry[] = []
  let cancelTimeout: (() => void) | null = null
  let silence = () => {}

  const find = ({ order_id, itr }: Batch) => entries.find((entry) => entry.order_id === order_id && entry.itr === itr)

  function soundFirst(): void {
    const [first] = entries
    if (!first) return
    cancelTimeout ??= after(first.soundTime, () => remove(first))
    silence = CreateOrderSound(soundName(), device.platform === 'ios' ? 4 : 1)
  }

  function endFirst(): void {
    cancelTimeout?.()
    cancelTimeout = null
    silence()
  }

  function remove(batch: Batch): void {
    const leaving = find(batch)
    if (!leaving) return
    if (leaving === entries[0]) endFirst()
    entries = entries.filter((entry) => entry !== leaving)
    soundFirst()
  }

  return {
    add(entry: OrderSoundEntry): void {
      if (!find(entry)) entries.push(entry)
      soundFirst()
    },
    remove,
    clear(): void {
      endFirst()
      entries = []
      stopSound()
    },
  }
}

/** Starts a sound, and returns what silences that one. */
export function CreateOrderSound(name: string, plays = 1): () => void {
  try {
    return playSound(name, plays)
  } catch (error) {
    reportFailure('CreateOrderSound', error)
    jitsuEvent(JITSU_EVENTS.SOUND_ERROR, { error })
    return () => {}
  }
}
