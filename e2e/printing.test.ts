/*
 * Runs the app's printing code inside a real page, and checks what arrives on paper and how
 * letters are drawn. `openPrinting` opens the app and adds a bundle that puts `printing` on the
 * window. The tests then call it through `page.evaluate`, whose callbacks run in the browser and
 * see only what is handed to them.
 */
import { expect, test } from 'vitest'
import type { PrintDataRecord } from '../src/slips/printRecord'
import { bundle } from './bundle'
import { openTablet } from './harness'
import type { printing } from './pages/printing'
import { openRestaurant } from './restaurant'

declare const window: Window & { printing: typeof printing }

const { address } = await openRestaurant()

async function openPrinting() {
  const page = await openTablet(address)
  await page.getByRole('button', { name: 'Login' }).waitFor()
  await page.addScriptTag({ content: await bundle('e2e/pages/printing.ts'), type: 'module' })
  await page.waitForFunction(() => 'printing' in window)
  return page
}

test('a slip goes from the app over its host onto the paper of the right printer', async () => {
  const { hostname, port } = new URL(address)
  // Ports are counted from the system's own: with 5000, the back end is on 5001 and this printer
  // on 5010.
  const cashier = Number(port) + 10
  const bill: PrintDataRecord = {
    ptr_name: `127.0.0.1:${cashier}`,
    data: [
      { value: 'Dapur Pandan', fs: 'l', ft: 'b', fa: 'c' },
      { value: [{ name: '2', fw: 6, fa: 'l' }, { name: 'Nasi Lemak' }, { name: '24.00', fw: 10, fa: 'r' }] },
      { value: '少辣，不要葱' },
      { key: 'qrString', value: [{ name: 'https://pay.example/1', qrsize: 300 }] },
    ],
  }
  const page = await openPrinting()
  const outcome = await page.evaluate(
    ([record]) => window.printing.print([record], { action: 'cash-in' }, undefined, null),
    [bill],
  )
  expect(outcome).toMatchObject({ printed: true, failedPrinters: [] })

  const printers = await page.context().newPage()
  await printers.goto(`http://${hostname}:${Number(port) + 1}/printers`)
  const paper = printers.locator('section', { hasText: `${cashier}` }).locator('.paper')
  // The cut ends the slip. Reading the lines doesn't wait for more, so without this they could be
  // read half printed.
  await paper.locator('.cut').waitFor()
  const lines = await paper.locator('.line, .drawer').allTextContents()
  // The 2 and five spaces fill its width of 6. The Chinese line and the QR code aren't among the
  // texts; the canvas and the svg counted below account for them.
  expect(lines.filter((line) => line.trim())).toEqual([
    'Cash drawer opened',
    'Dapur Pandan',
    `2     Nasi Lemak${' '.repeat(26)}24.00`,
  ])
  expect(await paper.locator('canvas').count()).toBe(1)
  expect(await paper.locator('svg').count()).toBe(1)
})

test('letters that a printer lacks keep their accents in every size, whatever font draws them', async () => {
  const page = await openPrinting()
  const marksAbove = await page.evaluate(() => {
    const { drawText } = window.printing.formatOf(72, false)
    return [1, 2, 3].map((height) => {
      // Counts the pixel rows that have ink. A pixel takes four bytes, so at a width of 10, row 2
      // is bytes 80 to 119, and 1200 bytes make 30 rows.
      const rowsOf = (text: string) => {
        const { width, data } = drawText(text, { width: 1, height, bold: false, underline: false })
        const isInked = (_: unknown, row: number) =>
          data.subarray(row * width * 4, (row + 1) * width * 4).some((shade) => shade < 128)
        return Array.from({ length: data.length / width / 4 }, isInked).filter(Boolean).length
      }
      // An accent that is cut off adds no rows: 26 for É and 20 for E give 6, but 20 for both give
      // 0.
      return rowsOf('É') - rowsOf('E')
    })
  })
  for (const rows of marksAbove) expect(rows).toBeGreaterThan(2)
})
