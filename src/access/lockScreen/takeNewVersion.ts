import { leftBehind } from '../../database'
import { watchActivity } from '../../platform/activity'
import { isOutdated, ringsAfterReload } from '../../platform/newVersion'
import { reportFailure } from '../../platform/reportFailure'
import { watchSleep } from '../../platform/sleep'
import { every } from '../../platform/timers'
import { restartApp } from '../../platform/window'
import { follow, type AppStore } from '../../store'

const minute = 60_000
const quiet = 60

/**
 * An open page keeps the code that it was opened with. A locked one takes the host's newer code after an hour in which
 * nobody has touched it or ordered anything, if all that was done on it is at the server and on paper.
 */
export function takeNewVersion(store: AppStore): () => void {
  if (!ringsAfterReload()) return () => {}
  let quietMinutes = 0
  const beginAnew = () => void (quietMinutes = 0)
  const look = async () => {
    if (++quietMinutes % quiet) return
    const isOld = await isOutdated()
    if (isOld && quietMinutes >= quiet && !leftBehind(store)) restartApp()
  }
  const stops = [
    watchActivity(beginAnew),
    watchSleep(beginAnew),
    follow(store, ({ realmReducer }) => [realmReducer.orderList], beginAnew),
    every(minute, () => void look().catch((error: unknown) => reportFailure('The app did not look for news', error))),
    beginAnew,
  ]
  return () => stops.forEach((stop) => stop())
}
