import { after } from '../../platform/timers'
import type { TaskGroup } from './tasks'

/** Whoever has overlooked it, or was busy, is told again. */
const again = 3 * 60_000

/**
 * Gives what takes in the tasks at each change: it calls `tell` with the groups in which something has come, and with all
 * of them once something has waited for three minutes. That returns what ends it.
 */
export function createTeller() {
  const toldAt = new Map<string, number>()
  let callOff = () => {}

  return function follow(groups: readonly TaskGroup[], tell: (due: readonly TaskGroup[]) => void): () => void {
    callOff()
    const ids = groups.flatMap(({ tasks }) => tasks.map(({ id }) => id))
    for (const id of toldAt.keys()) if (!ids.includes(id)) toldAt.delete(id)
    const isOverdue = Math.min(...toldAt.values()) + again <= performance.now()
    const due = groups.filter(({ tasks }) => isOverdue || tasks.some(({ id }) => !toldAt.has(id)))
    for (const id of ids) if (isOverdue || !toldAt.has(id)) toldAt.set(id, performance.now())
    if (due.length > 0) tell(due)
    if (ids.length > 0)
      callOff = after(Math.min(...toldAt.values()) + again - performance.now(), () => follow(groups, tell))
    return () => callOff()
  }
}
