import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'

/** What has come up so recently counts no taps yet. */
const glance = 350

let hasPace = false

/** From now on whatever is tapped or clicked has been looked at first, as staff do. */
export function lookFirst(page: Page): void {
  if (hasPace) return
  hasPace = true
  const locator: Locator = Object.getPrototypeOf(page.locator('body'))
  for (const way of ['tap', 'click', 'dblclick'] as const) {
    const press = locator[way]
    locator[way] = async function (this: Locator, options?: object) {
      await press.call(this, { ...options, trial: true })
      await pause(glance)
      await press.call(this, options)
    }
  }
}
