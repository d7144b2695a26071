import { watchActivity } from '../platform/activity'
import { every } from '../platform/timers'

const hour = 3600_000

/** Works after each hour in which nobody has touched the device: then nobody is reading on it either. */
export function inQuietHours(work: () => void): () => void {
  let isTouched = false
  const stopWatch = watchActivity(() => (isTouched = true))
  const stopTimer = every(hour, () => {
    if (!isTouched) work()
    isTouched = false
  })
  return () => {
    stopWatch()
    stopTimer()
  }
}
