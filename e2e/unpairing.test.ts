import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, openTablet } from './harness'
import { crowdOutCookies } from './hostilePage'
import { openRestaurant } from './restaurant'
import { button, dapurPandan, followsGuests, logIn, startWork } from './staff'

const { address } = await openRestaurant()

/** The keys of all that the app keeps in a store of its browser, whichever database that is in. */
const keptIn = (page: Page, store: string) =>
  page.evaluate(async (name) => {
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T>((done) => (request.onsuccess = () => done(request.result)))
    const databases = await Promise.all((await indexedDB.databases()).map((each) => answer(indexedDB.open(each.name!))))
    const holders = databases.filter(({ objectStoreNames }) => objectStoreNames.contains(name))
    return (
      await Promise.all(holders.map((each) => answer(each.transaction(name).objectStore(name).getAllKeys())))
    ).flat()
  }, store)

test.each(['open', 'closed'])('a phone taken off the list while its app is %s deletes its data', async (app) => {
  const page = await openPhone(address)
  const { origin } = new URL(page.url())
  await logIn(page, dapurPandan.email, dapurPandan.password)
  await button(page, '1').waitFor()
  await page.evaluate(() => navigator.serviceWorker.ready)
  expect(String(await keptIn(page, 'rows'))).toContain('menu_items')

  const list = app === 'open' ? await page.context().newPage() : page
  await list.goto(`${origin}/devices`)
  await list.getByRole('row', { name: 'this one' }).getByRole('button', { name: 'Remove' }).click()
  await list.getByText('Pair this device').waitFor()
  if (app === 'closed') await page.goto(origin, { waitUntil: 'commit' })

  await expectEmptied(page)
})

test('so does one whose cookie a page has crowded out', async () => {
  const page = await openPhone(address)
  await startWork(page)
  await followsGuests(page)
  await crowdOutCookies(page)

  const counter = await openTablet(address)
  await counter.goto(new URL('/devices', address).href)
  // The counter itself was paired last.
  await button(counter, 'Remove').nth(-2).click()
  await expectEmptied(page)
})

async function expectEmptied(page: Page): Promise<void> {
  await page.waitForURL('**/pair')
  expect(String(await keptIn(page, 'rows'))).not.toMatch(/(all|one)\//)
  expect((await keptIn(page, 'protected')).filter((key) => key !== 'keychain')).toEqual([])
}
