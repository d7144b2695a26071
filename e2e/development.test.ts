/*
 * Runs the development server on a copy of the sources and edits files there while a tablet has
 * the app open. An edit to a text must show without a reload, and an edit to host code must reload
 * the page without signing anybody out. The copy keeps the edits away from the working tree and is
 * deleted at the end.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { openTablet } from './harness'
import { button, startWork } from './staff'
import { startSystem } from './system'

const root = fileURLToPath(new URL('..', import.meta.url))
const copy = mkdtempSync(join(tmpdir(), 'corvana-sources-'))
/**
 * The pattern is anchored at both ends of the path relative to the root, so it leaves out "data"
 * but keeps "host/data". The root itself gives an empty path and passes, without which nothing
 * would be copied.
 */
const isSource = (path: string) => !/^(node_modules|dist|data|data-dev|\.git)$/.test(relative(root, path))
cpSync(root, copy, { recursive: true, filter: isSource })
symlinkSync(join(root, 'node_modules'), join(copy, 'node_modules'), 'junction')
afterAll(() => rmSync(copy, { recursive: true, force: true }))

function edit(file: string, from: string, to: string): void {
  const text = readFileSync(join(copy, file), 'utf8')
  // Without this check, a text that is no longer in the file would leave it unchanged and the test
  // would only time out later. Only the first occurrence is replaced.
  expect(text).toContain(from)
  writeFileSync(join(copy, file), text.replace(from, to))
}

test('under npm run dev an edit shows in the open window, and whoever is signed in stays so', async () => {
  const system = await startSystem({}, join(copy, 'scripts/dev.mjs'))
  onTestFinished(() => system.close())
  const page = await openTablet(system.address)
  await startWork(page)
  await button(page, 'Create Order').waitFor()

  // A property on window does not survive a reload, so finding it later proves that the page was
  // updated in place.
  await page.evaluate(() => Object.assign(window, { isSamePage: true }))
  edit('src/i18n/texts/shared.ts', "'Create Order'", "'Take Order'")
  await button(page, 'Take Order').waitFor()
  expect(await page.evaluate(() => 'isSamePage' in window)).toBe(true)

  // The wait starts before the edit, or a quick reload could be over before anybody listens for
  // it.
  const reload = page.waitForEvent('load', { timeout: 120_000 })
  edit('host/replies.ts', 'export', '\nexport')
  await reload
  await button(page, 'Take Order').waitFor({ timeout: 60_000 })
})
