import { setTimeout as pause } from 'node:timers/promises'
import type { Locator, Page } from 'playwright-core'

/** Milliseconds from a tap to its paint, after a rest in which the page finishes what went before. */
export async function timeTap(page: Page, control: Locator, awaited: string | null, rest = 500): Promise<number> {
  await pause(rest)
  const { x, y, width, height } = (await control.boundingBox())!
  return timed(page, 'pointerup', awaited, () => page.touchscreen.tap(x + width / 2, y + height / 2))
}

/** From the event to the end of the first frame that has one more of `awaited`; without one, of the next frame. */
export async function timed(page: Page, type: string, awaited: string | null, act: () => unknown): Promise<number> {
  const watch = await page.evaluateHandle(
    ([eventType, selector]) => {
      const before = selector ? document.querySelectorAll(selector).length : 0
      const time = new Promise<number>((resolve) =>
        addEventListener(
          eventType!,
          async ({ timeStamp }) => {
            do await new Promise(requestAnimationFrame)
            while (selector && document.querySelectorAll(selector).length === before)
            // The first thing after the frame, ahead of whatever else has queued up meanwhile.
            void scheduler.postTask(() => resolve(performance.now() - timeStamp), { priority: 'user-blocking' })
          },
          { capture: true, once: true },
        ),
      )
      return { time }
    },
    [type, awaited],
  )
  await act()
  return watch.evaluate(({ time }) => time)
}

/** Four times, as on a cheap tablet. */
export async function slowedDown(page: Page, work: () => Promise<unknown>): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await work()
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await session.detach()
}
