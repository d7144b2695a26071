import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { reportFailure } from '../platform/reportFailure'
import { playSound } from '../platform/sound'

/** The sound that a restaurant has chosen for its orders: the selected file's name without its extension. */
export function soundNameOf({ sounds }: { sounds?: { selected?: unknown } | null }): string {
  const selected = typeof sounds?.selected === 'string' && sounds.selected
  return (selected || AppConstants.k_default_sound).split('.')[0]
}

/** Starts a sound, and returns what silences that one. */
export function CreateOrderSound(name: string, repeats: boolean): () => void {
  try {
    return playSound(name, repeats)
  } catch (error) {
    reportFailure('CreateOrderSound', error)
    jitsuFailure(JITSU_EVENTS.SOUND_ERROR, error)
    return () => {}
  }
}
