/*
 * Checks the app's frame around the order desk: the Back button on a phone, how often React
 * redraws, and what happens when a popup throws. The redraw test counts commits through a hook
 * that is put in place before React starts. The popup test adds a bundle of failing popups to the
 * running page.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { rd } from '../src/database/schema'
import { bundle } from './bundle'
import { openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { button, startWork } from './staff'

const restaurant = await openRestaurant()

test('on a phone Back closes the side menu, and leads from a section to the desk', async () => {
  const page = await restaurant.phoneOf('owner')
  const back = () => page.evaluate(() => history.back())

  await button(page, 'Open menu').tap()
  await button(page, 'Reports').tap()
  await button(page, 'Open menu').tap()
  await page.getByRole('navigation').waitFor()
  // The first Back only closes the menu, so Reports must still be there. The second leaves the
  // section for the desk.
  await back()
  await page.getByRole('navigation').waitFor({ state: 'hidden' })
  await page.getByRole('heading', { name: 'Reports' }).waitFor()
  await back()
  await button(page, 'Create Order').waitFor()
})

test('heartbeats redraw nothing, while a changed setting does', async () => {
  const page = await openTablet(restaurant.address)
  // This reloads the page, so it has to come before anybody signs in and starts work.
  const redraws = await countRedraws(page)
  await startWork(page)
  await button(page, 'Add Item').or(button(page, 'Accept')).first().waitFor()

  const before = await redraws()
  const beats = 40
  for (let beat = 1; beat <= beats; beat++) {
    await restaurant.change((edit) => void (edit.objects(rd)[0].last_active_time = beat))
    // Waiting for a frame gives each heartbeat the chance to cause its own redraw; without it
    // several could merge into one and hide the cost.
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  // A change that staff can see must still get through, which shows that the page was listening
  // during the heartbeats.
  await restaurant.change((edit) => void (edit.objects(rd)[0].settings!.global!.lock_screen = 0))
  await button(page, 'Logout').waitFor()
  // The clock and the printers may each have had news meanwhile.
  const drawn = (await redraws()) - before
  expect(drawn).toBeGreaterThan(0)
  // 40 beats allow fewer than 10 redraws, which leaves room for a few with other causes but not
  // for one per beat.
  expect(drawn).toBeLessThan(beats / 4)
})

/** React tells its developer tools of every redraw, if they are there before it starts. */
async function countRedraws(page: Page): Promise<() => Promise<number>> {
  // The script runs before the page's own scripts, but only from the next load on, hence the
  // reload. React looks for the hook once, while it starts. Marks are kept by the page, so
  // counting them by name gives the total since that load.
  await page.addInitScript(() => {
    const onCommitFiberRoot = () => performance.mark('redraw')
    const tools = { supportsFiber: true, inject: () => 1, onCommitFiberRoot }
    Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: tools })
  })
  await page.reload()
  return () => page.evaluate(() => performance.getEntriesByName('redraw').length)
}

test('a popup that fails, also while it closes, is gone and told of, and the till goes on', async () => {
  const page = await openTablet(restaurant.address)
  await page.getByPlaceholder(/email/).waitFor()
  await page.addScriptTag({ content: await bundle('e2e/pages/failingPopups.tsx'), type: 'module' })
  const told = page.getByRole('status').filter({ hasText: 'Something went wrong' })
  // One that opens by itself and fails again at once is left out.
  await told.waitFor()
  // "Cash In" comes twice to show that a popup which failed can be tried again. "Cash Out" opens
  // properly and fails only on the second click, when it closes.
  for (const popup of ['Cash In', 'Refund', 'Cash In', 'Cash Out']) {
    // The previous message must be gone first, or the wait below would be met by the old one.
    await told.waitFor({ state: 'detached' })
    await button(page, popup).click()
    if (popup === 'Cash Out') {
      await page.getByText('Cash Out is open').waitFor()
      await button(page, popup).click()
    }
    await told.waitFor()
    await page.getByText('The till is free').waitFor()
  }
  expect(await page.getByText('Cash Out is open').count()).toBe(0)
})
