import { expect, test } from 'vitest'
import { openPhone, openTablet } from './harness'
import { openRestaurant } from './restaurant'

const { address } = await openRestaurant()

test.each([
  ['tablet', openTablet],
  ['phone', openPhone],
])('a new %s shows the log-in screen', async (_, open) => {
  const page = await open(address)
  await page.getByText('Login').first().waitFor()
  expect(new URL(page.url()).search).toBe('')
})
