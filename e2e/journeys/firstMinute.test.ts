/*
 * Opens the tablet of each demo restaurant's owner, checks that the three tabs show orders in the
 * expected states, and opens every order listed there.
 */
import { expect, test } from 'vitest'
import { openRestaurant } from '../restaurant'
import { button, dapurPandan, openOrder, openTab, panel, textOf, warungKemangi } from '../staff'

const restaurant = await openRestaurant()

test.each([dapurPandan, warungKemangi])('$email finds an evening under way, and every order opens', async (account) => {
  const owner = await restaurant.tabletOf('owner', account)
  await button(panel(owner), 'Accept').waitFor()

  const signs = {
    Running: [/Action Required/, /Confirmed/, /Prepared/, /Partially Paid/, / TA /, / GF /, /1 hour ago/],
    Scheduled: [/Paid/],
    Past: [/Served/, /Cancelled/],
  }
  for (const [tab, expected] of Object.entries(signs)) {
    await openTab(owner, tab)
    const list = owner.getByRole('list', { name: tab })
    for (const sign of expected) await expect.poll(() => textOf(list)).toMatch(sign)
    // The numbers come from one reading of the list, so later changes to it do not disturb the
    // loop.
    for (const [, number] of (await textOf(list)).matchAll(/#(\S+)/g)) await openOrder(owner, number)
  }
})
