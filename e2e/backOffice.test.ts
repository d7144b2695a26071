/*
 * Drives the back office that the app embeds in an iframe, from the counter, a tablet and a phone
 * in the restaurant's network. Actions inside the frame are checked by what they cause outside it:
 * notifications, paper, downloads, the app's login page and its lock. The tests share one
 * restaurant, so a setting that one of them changes has to be put back. Most of the waiting is by
 * polling, since results arrive through the server, the printer or the frame.
 */
import { setTimeout as delay } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { rd } from '../src/database/schema'
import { openPhone, openTablet } from './harness'
import { crowdOutCookies } from './hostilePage'
import { readPaper } from './paper'
import { onTheNetwork, openRestaurant } from './restaurant'
import { button, dapurPandan, followsGuests, logIn, startWork, takeOrder, unlock } from './staff'

const restaurant = await openRestaurant(onTheNetwork)

/**
 * A locator is looked up anew at each use, so it stays good when the frame loads another page or
 * the whole app reloads.
 */
const officeOf = (page: Page) => page.frameLocator('iframe').locator('body')
const pressBack = (page: Page) => page.evaluate(() => history.back())
/**
 * The setting belongs to the restaurant, not to a page, so it holds for the tests that follow too.
 */
const setIdleSeconds = async (seconds: number) =>
  void (await restaurant.change((edit) => void (edit.objects(rd)[0].settings!.global!.lock_screen_idle = seconds)))

/** What a new device scans at the counter. */
async function invitation(): Promise<string> {
  // The result is the address shown on the counter's devices page with the code behind "/#". The
  // code is read from the page at each call, so each new device gets what is shown at that moment.
  const counter = await openTablet(restaurant.address)
  await counter.goto(new URL('/devices', counter.url()).href)
  return `${await counter.getByText(/^http:/).textContent()}/#${await counter.locator('.code').textContent()}`
}

test('the embedded back office notifies while hidden, prints, downloads, goes back and logs out', async () => {
  const page = await openTablet(restaurant.address)
  const office = officeOf(page)
  const notes: string[] = []
  await page.context().grantPermissions(['notifications'])
  await page.exposeFunction('note', (text: string) => notes.push(text))
  // Notifications land in the notes array instead of on the system. The closing 0 makes the
  // expression's result a plain number rather than the assigned function.
  await page.evaluate('ServiceWorkerRegistration.prototype.showNotification = (_, { body }) => note(body); 0')
  await startWork(page)
  // The frame is hidden at this point, so the wait is for the text to be in the document, not for
  // it to be visible.
  await office.getByText('Latest orders').waitFor({ state: 'attached' })
  await followsGuests(page)
  await restaurant.tryOut('call')
  await expect.poll(() => notes).toContain('New Service request on Table No 3')

  await page.getByRole('navigation').getByLabel('Reports').click()
  await office.getByRole('link', { name: 'Messages' }).click()
  await office.getByRole('log').getByText('user_permissions').waitFor()
  await button(office, 'End of day').click()
  const slips = async () => (await readPaper(restaurant.address)).Cashier.join()
  await expect.poll(slips).toContain('End of Day Report')
  // The wait for the download starts before the click; started afterwards, it could miss a quick
  // one.
  const [download] = await Promise.all([page.waitForEvent('download'), button(office, 'Dishes').click()])
  expect(download.suggestedFilename()).toMatch(/^dish_report_[\d-]+\.csv$/)

  // Back is pressed in the outer page but has to move the frame from Messages to the sales page,
  // without leaving the app.
  await pressBack(page)
  await office.getByText('Sales by day').waitFor()
  await office.getByRole('link', { name: 'Messages' }).click()
  await button(office, 'Log out').click()
  // The login field is looked for in the outer page: logging out inside the frame has to log out
  // the app around it.
  await page.getByPlaceholder(/email/).waitFor()
})

test("a phone in the restaurant's network works in web mode", async () => {
  const phone = await openPhone(await invitation())
  const office = officeOf(phone)
  await logIn(phone, 'express@dapurpandan.example', 'roti-canai')
  await office.getByRole('link', { name: 'Messages' }).click()
  await office.getByRole('log').getByText('"printer_status":1').first().waitFor()
  await button(office, 'Bahasa').click()
  await button(office, 'Log out').click()
  // The language was chosen inside the frame, and the app's own login page has to follow it.
  await phone.getByPlaceholder('Masukkan alamat email Anda').waitFor()
})

// Addresses are given as functions because an invitation can be fetched only once the test runs,
// not while the table is built.
test.each([
  ["the counter's window", '10', async () => restaurant.address],
  ['a tablet in the network', 'V4', invitation],
])('%s works on while a page crowds its cookie out', async (_, table, address) => {
  const page = await openTablet(await address())
  const office = officeOf(page)
  const deviceCookies = async () => (await page.context().cookies()).filter(({ name }) => /Http-corvana/.test(name))
  await startWork(page)
  await followsGuests(page)
  // The cookie's value is kept to compare at the end: after the reload the device must have the
  // same one again, not a new identity.
  const [{ value }] = await deviceCookies()

  await crowdOutCookies(page)
  await expect.poll(deviceCookies).toEqual([])
  // The sync line has to be opened anew.
  await restaurant.tryOut('go-away')
  // From here the line is opened anew while the browser has no device cookie. The order, its slip
  // at the bar and its bill show that work still gets through in both directions.
  await restaurant.tryOut('come-back')
  const number = await takeOrder(page, table, ['Sirap Bandung'])
  await restaurant.prints('Bar', [`TABLE NO: ${table}`])
  await expect.poll(() => restaurant.billOf(number)).toBeDefined()

  await page.getByRole('navigation').getByLabel('Reports').click()
  await office.getByText('Sales by day').waitFor()

  await crowdOutCookies(page)
  await page.reload()
  await unlock(page, dapurPandan.pins.owner)
  await office.getByText('Latest orders').waitFor({ state: 'attached' })
  expect(await deviceCookies()).toMatchObject([{ value, httpOnly: true }])
})

test("a report's endpoint can't lead to the host's own calls", async () => {
  const page = await restaurant.tabletOf('owner')
  const asked: string[] = []
  // Listening starts before the message is sent, so that no request it causes goes unseen.
  page.on('request', (request) => asked.push(request.url()))
  await followsGuests(page)
  const message = JSON.stringify({ action: 'download_custom_report', endpoint: 'x:../../devices/remove' })
  await officeOf(page).evaluate((_, text) => Reflect.get(window, 'ReactNativeWebView').postMessage(text), message)
  // The error shows that the message has been handled. Without this wait the next check would pass
  // simply because nothing had happened yet.
  await page.getByText(/Something went wrong/i).waitFor()
  expect(asked.join()).not.toContain('/devices/remove')
})

test('a page that waits for an answer stays, however long that takes', async () => {
  const page = await openTablet(restaurant.address)
  const office = officeOf(page)
  // The app's timers tick in a worker. The test plays those that run every 15 s.
  await page.evaluate(() => {
    // This has to be in place before work starts, as timers posted earlier would not be caught.
    // Each repeating timer of 15 s gets a listener that makes its worker seem to answer with the
    // timer's id; the real post still follows.
    const post = Worker.prototype.postMessage
    Worker.prototype.postMessage = function (timer) {
      if (timer.repeat && timer.ms === 15_000)
        addEventListener('quarter', () => this.dispatchEvent(new MessageEvent('message', { data: timer.id })))
      post.call(this, timer)
    }
  })
  // Four ticks of 15 s stand for one minute, without the test waiting for it.
  const passMinute = () => page.evaluate(() => [1, 2, 3, 4].forEach(() => dispatchEvent(new Event('quarter'))))
  await startWork(page)
  await followsGuests(page)
  // The minute passes while the question is open, and only then is it accepted. A frame reloaded
  // in the meantime would never set the title to "Answer: true".
  page.once('dialog', (question) => void passMinute().then(() => question.accept()))
  // The timeout lets evaluate return before confirm blocks the frame's script.
  await office.evaluate(() => void setTimeout(() => (document.body.title = `Answer: ${confirm('Sure?')}`)))
  await expect.poll(() => office.getAttribute('title')).toBe('Answer: true')
})

test('taps and keys in the page of another site keep the lock away, and nothing else does', async () => {
  const page = await restaurant.tabletOf('owner')
  // The page focuses and clicks itself ten times a second. Such use by script must not count, or
  // the lock would never come at the end.
  const body = '<input autofocus><script>setInterval(() => (focus(), document.body.click()), 100)</script>'
  await page.route('https://elsewhere.example/', (route) => route.fulfill({ contentType: 'text/html', body }))
  await page.getByRole('navigation').getByLabel('Reports').click()
  await officeOf(page)
    .getByText('Sales by day')
    .evaluate(() => location.assign('https://elsewhere.example/'))
  await officeOf(page).getByRole('textbox').waitFor()

  // To the browser every look of the test's at the page is a use of it; so from here on the page tells by itself.
  let isAsking = false
  // Once true, the flag stays true, so a question that shows up briefly between two uses is caught
  // as well.
  page.on('console', (line) => (isAsking ||= line.text() === 'asking'))
  await page.evaluate(() => {
    setInterval(() => document.body.innerText.includes('Are you still there?') && console.log('asking'), 200)
  })
  await setIdleSeconds(4)
  onTestFinished(() => setIdleSeconds(300))
  for (const use of [() => page.touchscreen.tap(700, 400), () => page.keyboard.press('a')]) {
    // Each kind of use goes on alone for at least 12 s, three times the idle limit of 4 s. Were
    // taps counted but keys not, the second run would bring up the question.
    for (let second = 0; second < 12; second++) await Promise.all([use(), delay(1000)])
  }
  expect(isAsking).toBe(false)
  // The test's input has stopped while the page's own clicks go on, so now the question has to
  // come.
  await expect.poll(() => isAsking).toBe(true)
})
