/*
 * Drives the app in a real browser, at the one address that all tests share, and checks how its
 * window behaves: a single open copy, Back, touches, old browsers, narrow widths. Each test opens
 * its own page through openTablet. Where it needs single touch events, or history moves that it
 * doesn't wait for, it sends them over a CDP session.
 */
import { expect, test } from 'vitest'
import { openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { button, dapurPandan, logIn, startWork, takeOrder } from './staff'

const { address } = await openRestaurant()

test('a second window waits until the first is closed', async () => {
  const first = await openTablet(address)
  // A page of the same context shares its storage with the first, as two tabs of one browser do.
  const second = await first.context().newPage()
  await second.goto(first.url())
  await second.getByText('The app is open already').waitFor()
  await first.close()
  await second.getByText('Email id').waitFor()
})

test("the browser's Back leaves a pushed screen, and never the app", async () => {
  const page = await openTablet(address)
  await page.getByLabel('Email id').fill('half typed')
  await page.getByText('Malaysia (English)').click()
  await page.getByText('Indonesia').waitFor()
  await page.evaluate(() => history.back())
  await page.getByText('Indonesia').waitFor({ state: 'detached' })
  await page.evaluate(() => history.back())
  // Null is the state before the app has added an entry, so anything else shows that it stands on
  // one of its own.
  await page.waitForFunction(() => history.state !== null)
  expect(await page.getByLabel('Email id').inputValue()).toBe('half typed')
})

test('Back twice in a row stays in the app, also while the page is busy', async () => {
  const page = await openTablet(address)
  // A tap, since the lifted finger is what makes the app add its history entry.
  await page.getByLabel('Email id').tap()
  await page.keyboard.type('half typed')
  const browser = await page.context().newCDPSession(page)
  const pressBack = async () => {
    const { currentIndex, entries } = await browser.send('Page.getNavigationHistory')
    // Not awaited: the second press must go out while the page is still busy.
    void browser.send('Page.navigateToHistoryEntry', { entryId: entries[currentIndex - 1].id })
  }
  // The timer lets evaluate return before the loop starts; otherwise both presses would only come
  // after the 500 ms.
  await page.evaluate(() => {
    setTimeout(() => {
      const end = Date.now() + 500
      while (Date.now() < end);
    })
  })
  await pressBack()
  await pressBack()
  // Outlasts the busy loop. Success changes nothing on the screen, so there is no event to wait
  // for.
  await page.waitForTimeout(1500)
  expect(await page.getByLabel('Email id').inputValue()).toBe('half typed')
})

test('a finger that has lifted, and none before, adds what keeps Back in the app', async () => {
  const page = await openTablet(address)
  await page.getByLabel('Email id').waitFor()
  const screen = await page.context().newCDPSession(page)
  const place = () => page.evaluate(() => history.state)
  await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 9, y: 9 }] })
  // Browsers count a touch as a user's action only once it ends, and Back may skip entries added
  // without one.
  expect(await place()).toBeNull()
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  expect(await place()).not.toBeNull()
})

test('a browser that lacks mere conveniences takes an order, and one that is too old says so', async () => {
  const page = await openTablet(address)
  // Runs before the page's own scripts on every later load, so these stay missing after the second
  // reload too.
  await page.addInitScript(() => {
    for (const name of ['toReversed', 'toSorted', 'toSpliced', 'with']) Reflect.deleteProperty(Array.prototype, name)
    Reflect.deleteProperty(URL, 'canParse')
    Reflect.deleteProperty(HTMLElement.prototype, 'showPopover')
    Reflect.deleteProperty(window, 'OffscreenCanvas')
  })
  await page.reload()
  await startWork(page)
  await takeOrder(page, 'V2', ['Sirap Bandung'])

  const advice = page.getByText('This browser is too old')
  expect(await advice.isVisible()).toBe(false)
  await page.addInitScript(() => void Reflect.deleteProperty(IDBFactory.prototype, 'databases'))
  await page.reload()
  await advice.waitFor()
})

test('a thumb that rests on the glass while another finger scrolls magnifies nothing', async () => {
  const page = await openTablet(address)
  await page.getByLabel('Email id').waitFor()
  const screen = await page.context().newCDPSession(page)
  const thumb = { id: 0, x: 1000, y: 600 }
  // The thumb stays put while y falls from 500 to 220: the fingers part from about 707 to 796
  // pixels, which a browser could take for a pinch.
  for (let y = 500; y > 200; y -= 20) {
    const type = y === 500 ? 'touchStart' : 'touchMove'
    await screen.send('Input.dispatchTouchEvent', { type, touchPoints: [thumb, { id: 1, x: 300, y }] })
  }
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1)
})

test('a window that has become narrow can be pushed sideways to whatever it no longer shows', async () => {
  const page = await openTablet(address)
  await logIn(page, dapurPandan.email, dapurPandan.password)
  await button(page, '3').waitFor()
  await page.setViewportSize({ width: 400, height: 800 })
  const isInSight = () =>
    button(page, '3').evaluate((key) => {
      const { left, right } = key.getBoundingClientRect()
      return left >= 0 && right <= innerWidth
    })
  // Proves that the key was out of sight first, so that the wheel must have brought it back.
  await expect.poll(isInSight).toBe(false)
  await page.mouse.move(200, 400)
  await page.mouse.wheel(400, 0)
  await expect.poll(isInSight).toBe(true)
})
