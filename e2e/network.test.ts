import { expect, test } from 'vitest'
import { openPhone, openTablet } from './harness'
import { onTheNetwork, openRestaurant } from './restaurant'

const restaurant = await openRestaurant(onTheNetwork)

test('a phone that scans the code on the counter gets to the log-in screen, another with the same code does not', async () => {
  const counter = await openTablet(restaurant.address)
  await counter.goto(new URL('/devices', counter.url()).href)
  const address = await counter.getByText(/^http:/).textContent()
  const scanned = `${address}/#${await counter.locator('.code').textContent()}`

  const phone = await openPhone(scanned)
  await phone.getByText('Login').first().waitFor()
  expect(phone.url()).toBe(`${address!.replace('http', 'https')}/`)

  const late = await openPhone(scanned)
  await late.getByText('This code is wrong or no longer valid.').waitFor()
})
