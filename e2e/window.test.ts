import { expect, test } from 'vitest'
import { openTablet } from './harness'

test('a second window waits for the first, and Back leaves neither', async () => {
  const first = await openTablet()
  const second = await first.context().newPage()
  await second.goto(first.url())
  await second.getByText('The app is open already').waitFor()

  await first.mouse.click(5, 5)
  await first.evaluate(() => history.back())
  await first.waitForTimeout(300)
  expect(await first.evaluate(() => history.state)).toBe('corvana-back-guard')

  await first.close()
  await second.getByText('The app is open already').waitFor({ state: 'detached' })
})
