/*
 * Types into five kinds of field in the ways staff and their keyboards do, and compares what each
 * field holds afterwards. Every entry of ways pairs a way of typing with the expected contents, in
 * the order of names. The test loads the bundled page afresh for each way, so nothing typed before
 * carries over.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { bundle } from './bundle'
import { openTablet } from './harness'

/**
 * The order matters: the first text in holds belongs to Guests, the last of five to the PIN.
 */
const names = ['Guests', 'Cash', 'Discount', 'Search', 'Pin 1']

/** What staff do in a field that they have tapped, and what each of the five then holds. */
const ways: Record<string, { type(page: Page): Promise<void>; holds: string[] }> = {
  'a stray letter': {
    // The search field starts out as "T5" and takes any text, so "m5" makes "T5m5". The others
    // drop the letter.
    type: (page) => page.keyboard.type('m5'),
    holds: ['5', '5', '5', 'T5m5', '5'],
  },
  'a space': {
    type: (page) => page.keyboard.type(' 5'),
    holds: ['5', '5', '5', 'T5 5', '5'],
  },
  'one click more': {
    async type(page) {
      await page.locator(':focus').click()
      await page.keyboard.type('5')
    },
    holds: ['5', '5', '5', 'T55', '5'],
  },
  'a key taken back': {
    async type(page) {
      // 1506 loses its last key and becomes 150, then 06 makes 15006. Cash shows that with a
      // thousands separator, while the PIN has room for four digits only.
      await page.keyboard.type('1506')
      await page.keyboard.press('Backspace')
      await page.keyboard.type('06')
    },
    holds: ['15006', '15,006', '15006', 'T515006', '1506'],
  },
  'a wide digit': {
    type: (page) => page.keyboard.type('1５0'),
    holds: ['150', '150', '150', 'T5150', '150'],
  },
  'another sign': {
    type: (page) => page.keyboard.type('1。5'),
    holds: ['1。5', '1。5', '1。5', 'T51。5', '15'],
  },
  'a paste': {
    async type(page) {
      // The text has to come from the real clipboard, so a temporary textarea is filled, selected
      // and copied. Selecting moves the focus there, which is why the field is focused again
      // before the paste.
      await page.evaluate(() => {
        const field = document.activeElement as HTMLElement
        const elsewhere = document.body.appendChild(document.createElement('textarea'))
        elsewhere.value = '1250'
        elsewhere.select()
        document.execCommand('copy')
        elsewhere.remove()
        field.focus()
      })
      await page.keyboard.press('Control+v')
    },
    holds: ['1250', '1,250', '1250', 'T51250', '1250'],
  },
  'a keyboard that composes': {
    async type(page) {
      const keyboard = await page.context().newCDPSession(page)
      const compose = (text: string) =>
        keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
      // Each step replaces the unfinished text, as an input method does, and insertText then
      // commits it. The 0 typed afterwards shows that the field goes on from 1250 to 12500 without
      // doubling anything.
      for (const text of ['1', '12', '125', '1250']) await compose(text)
      await keyboard.send('Input.insertText', { text: '1250' })
      await page.keyboard.type('0')
    },
    holds: ['12500', '12,500', '12500', 'T512500'],
  },
}

test('a field holds what staff have typed, all of it and nothing else', async () => {
  const page = await openTablet('about:blank')
  const script = await bundle('e2e/pages/fields.tsx')
  for (const [way, { type, holds }] of Object.entries(ways)) {
    await page.goto('about:blank')
    await page.addScriptTag({ content: script, type: 'module' })
    const texts: string[] = []
    // A way that lists four texts is tried on four fields only, which leaves out the PIN for the
    // composing keyboard.
    for (const name of names.slice(0, holds.length)) {
      await page.getByLabel(name).click()
      await type(page)
      // The PIN is spread over several inputs whose labels start with "Pin", so their values are
      // joined: 1, 5, 0 and 6 give "1506".
      const fields = page.getByLabel(name === 'Pin 1' ? /^Pin/ : name)
      texts.push(await fields.evaluateAll((inputs: HTMLInputElement[]) => inputs.map(({ value }) => value).join('')))
    }
    // A soft expectation records the failure and lets the remaining ways run, so one run shows all
    // that differ.
    expect.soft(texts, way).toEqual(holds)
  }
  const textSecurity = (field: Element) => getComputedStyle(field).getPropertyValue('-webkit-text-security')
  const signs = await Promise.all(['Search', 'Pin 1'].map((name) => page.getByLabel(name).evaluate(textSecurity)))
  expect(signs, 'nobody reads a PIN over a shoulder').toEqual(['none', 'disc'])
})
