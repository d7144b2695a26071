import type { Locator, Page } from 'playwright-core'
import { button, isPhone } from '../../e2e/staff'
import { median } from '../median'
import { slowedDown, timeTap } from '../tapTime'

const rounds = 7
const rest = 100

/** The time of each tap on both pages, in turns, so that what else the machine does slows both alike. */
export async function compareTaps(used: Page, fresh: Page): Promise<{ tap: string; used: number; fresh: number }[]> {
  const [onUsed, onFresh] = [stroll(used), stroll(fresh)]
  const times = onUsed.map(() => ({ used: [] as number[], fresh: [] as number[] }))
  await slowedDown(used, () =>
    slowedDown(fresh, async () => {
      for (let round = 0; round <= rounds; round++) {
        for (const [index, { control, awaited }] of onUsed.entries()) {
          times[index].used.push(await timeTap(used, control, awaited, rest))
          times[index].fresh.push(await timeTap(fresh, onFresh[index].control, awaited, rest))
        }
      }
    }),
  )
  // In the first round the fresh page compiles what it has never run, which would flatter the used one.
  const typical = (all: number[]) => median(all.slice(1))
  return onUsed.map(({ tap }, index) => ({ tap, used: typical(times[index].used), fresh: typical(times[index].fresh) }))
}

/** A way through desk, payment screen and menu that ends where it began, and leaves no record behind. */
function stroll(page: Page) {
  const step = (tap: string, control: Locator, awaited: string | null = null) => ({ tap, control, awaited })
  return [
    step('Past', page.getByRole('tab', { name: 'Past' })),
    step('Running', page.getByRole('tab', { name: 'Running' })),
    step(
      'an order',
      page
        .getByRole('listitem')
        .getByRole('button', { name: /Confirmed Unpaid/ })
        .first(),
    ),
    step('Settle', button(page, 'Settle'), '[aria-label=Cash]'),
    step('Close', button(page, 'Close')),
    ...(isPhone(page) ? [step('Back', button(page, 'Back'))] : []),
    step('Create Order', button(page, 'Create Order')),
    step('Dine In', button(page, 'Dine In'), '[placeholder="Search Item"]'),
    step('a category', button(page, /^Lauk-Pauk \d/)),
    step('a dish', button(page, /^Ayam Masak Merah RM/), isPhone(page) ? null : '[role=listitem]'),
    ...(isPhone(page) ? [step('the cart', button(page, /^1 Item/))] : []),
    step('Exit', button(page, 'Exit')),
  ]
}
