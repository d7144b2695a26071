/*
 * Takes the kitchen's printers away from a running restaurant and checks that dockets wait, are
 * offered again and come out when the printers are back. The first test sets faults on the virtual
 * printers by counter name; the second gives the counters an address that leads nowhere. Both read
 * the result through `dockets`, the slips of the four counters without the Cashier's. Paper adds
 * up over the whole file, so later counts are compared with a number taken just before.
 */
import { expect, test } from 'vitest'
import { kitchen_counter, sub_category } from '../src/database/schema'
import { readPaper, setFault } from './paper'
import { openRestaurant } from './restaurant'
import { button, dapurPandan, lostDockets, noticeLine, popup, unfoldNotices, unlock } from './staff'

const { address, change, tabletOf, phoneOf, tryOut } = await openRestaurant()

const counters = ['Kitchen', 'Grill', 'Bar', 'Desserts']
const setFaults = (fault: 'paper' | 'none', names = counters) =>
  Promise.all(names.map((name) => setFault(address, name, fault)))
const dockets = () => readPaper(address).then((paper) => counters.flatMap((name) => paper[name]))

test('printers without paper: late slips are struck off, dockets wait for the new roll and print again', async () => {
  await setFaults('paper')
  await tryOut('accepted-order')
  await tryOut('late-prints')
  const page = await tabletOf('owner')

  await button(page, 'Check Printer Status').click()
  await button(page, /^Delay in Order Printing \(1\)/).click()
  const late = button(page, 'Print not needed')
  await late.first().waitFor()
  // Each strike must show before the next one, or a click could land on a row that is already on
  // its way out.
  for (let left = await late.count(); left > 0; left--) {
    await late.first().click()
    await expect.poll(() => late.count()).toBe(left - 1)
  }
  await button(page, 'Got It').click()

  await page.getByText('Action Required').first().click()
  await button(page, 'Accept').click()
  await page.getByText(/the printer is out of paper/).waitFor()
  // Desserts stays without paper, so that the status popup still has a printer to report and to
  // connect.
  await setFaults('none', ['Kitchen', 'Grill', 'Bar'])
  // The waiting dockets come out by themselves on the new roll. An empty list is a fair starting
  // point, as the counters ran out of paper before the first order came in.
  await expect.poll(dockets).not.toEqual([])

  await button(page, 'Check Printer Status').click()
  await button(page, /^Printer Can't Print .*: the printer is out of paper/).click()
  await page.getByText('No Paper', { exact: true }).first().waitFor()
  const connect = button(page, 'Connect')
  await page.getByText('Disabled Counter').waitFor()
  // Desserts gets its paper as well, which also leaves no fault behind for the next test.
  await setFaults('none')
  // A routine round may find a printer before the finger does.
  while ((await connect.count()) > 0)
    await connect
      .first()
      .click({ timeout: 1000 })
      .catch(() => {})
  await page.getByText('All printers are connected', { exact: true }).waitFor()
  await page.keyboard.press('Escape')

  const before = (await dockets()).length
  await button(page, 'Print').click()
  await button(page.getByRole('dialog'), 'Print').first().click()
  await expect.poll(async () => (await dockets()).length).toBeGreaterThan(before)
})

test('lost dockets are told of on the lock screen, and answered by staff on duty alone', async () => {
  const addresses = new Map<string, string>()
  const giveCounters = (printerOf: (id: string) => string) =>
    change((edit) => {
      // Each section of the menu has its counter's printer too.
      const sections = edit.objects(sub_category).flatMap((section) => section.kitchen_counters)
      for (const counter of [...edit.objects(kitchen_counter), ...sections]) {
        const { kitchen_counter_id: id, printer_name: address } = counter
        // Only the first address seen is kept. On the second round the records hold 'no printer',
        // and without this check that would overwrite the address that `printerOf` looks up in the
        // next step.
        if (!addresses.has(id!)) addresses.set(id!, address!)
        counter.printer_name = printerOf(id!)
      }
    })
  await giveCounters(() => 'no printer')
  const page = await phoneOf('owner')
  const line = noticeLine(page, 'Not printed: order #')
  const loseOrder = async () => {
    await tryOut('order')
    await page.getByText('Action Required').first().tap()
    await button(page, 'Accept').tap()
    await line.waitFor()
  }
  await loseOrder()
  await page.reload()
  await lostDockets(page).first().waitFor()
  const strikeOff = button(page, 'Print not needed')
  await page.getByRole('alert').tap()
  // Nothing can be awaited when something must not appear, and `count` doesn't retry. The pause
  // gives the list time to unfold wrongly before the check.
  await page.waitForTimeout(500)
  expect(await strikeOff.count()).toBe(0)
  await unlock(page, dapurPandan.pins.waiter)
  await line.waitFor()

  await button(page, 'Check Printer Status').tap()
  // What a popup asks for is finished first.
  expect(await line.getByRole('button').isEnabled()).toBe(false)
  await button(popup(page), /^Delay in Order Printing \(\d\)/).tap()
  await popup(page).waitFor({ state: 'detached' })
  await unfoldNotices(page)
  for (let left = await lostDockets(page).count(); left > 0; left--) {
    await strikeOff.first().tap()
    await expect.poll(() => lostDockets(page).count()).toBe(left - 1)
    // A row that has only just come up may not take a tap yet.
    await page.waitForTimeout(500)
  }
  await page.getByRole('alert').waitFor({ state: 'detached' })

  await loseOrder()
  await unfoldNotices(page)
  const lost = await lostDockets(page).count()
  const before = (await dockets()).length
  await giveCounters((id) => addresses.get(id)!)
  // No sign on the screen is awaited for the restored addresses, so this pause gives them time to
  // reach the phone.
  await page.waitForTimeout(1000)
  // The label depends on the number: 'Print Again' for 1, 'Print all 3 again' for 3.
  await button(page, lost === 1 ? 'Print Again' : `Print all ${lost} again`).tap()
  await page.getByRole('alert').waitFor({ state: 'detached' })
  // One slip for each lost docket, no more: 4 before and 3 lost have to make 7.
  await expect.poll(async () => (await dockets()).length).toBe(before + lost)
})
