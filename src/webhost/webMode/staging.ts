import { device } from '../../platform/device'
import { after } from '../../platform/timers'
import { PrintQueue } from '../../print/printQueue'
import type { Host } from '../hostedPage'
import { getNestApisResponse } from '../printRequests'

const jobDistance = 8000

/** On Android, jobs that arrive together reach the print queue one by one; a job that comes alone goes at once. */
export function createStaging(): Host['printSlips'] {
  const queue = PrintQueue.getInstance()
  let together = 0
  return function getNestAPIsResponseAndroid({ store }, ...slips) {
    const print = () => void getNestApisResponse(store, ...slips)
    if (device.platform === 'ios' || !queue.isEnabled) return print()
    const place = together++
    if (place > 0) return void after(place * jobDistance, () => queue.isEnabled && print())
    after(0, () => (together = 0))
    print()
  }
}
