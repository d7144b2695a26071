/*
 * Runs `forget` and `settle` on real temporary folders and compares the names that are left. The
 * mocked `rename` fails at a chosen move, which stands for a file in use or a start cut short.
 */
import { mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { forget, settle } from './forget'
import { rename } from './rename.mjs'

vi.mock('./rename.mjs', () => ({ rename: vi.fn() }))

const before = ['browser', 'devices.json', 'postgres', 'secrets.json', 'settings.json']

function dataFolder(): string {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-forget-'))
  onTestFinished(() => rmSync(dataDir, { recursive: true }))
  for (const name of before) {
    if (name.endsWith('.json')) writeFileSync(join(dataDir, name), name)
    else mkdirSync(join(dataDir, name, 'files'), { recursive: true })
  }
  return dataDir
}

test("while the counter's window is open, as long as Windows moves nothing of its folder, all data stays", () => {
  const dataDir = dataFolder()
  vi.mocked(rename).mockImplementation((from, to) => {
    // `browser` may have moved by then, so it also has to come back.
    if (basename(from) === 'devices.json') throw new Error('EPERM: operation not permitted')
    renameSync(from, to)
  })
  expect(() => forget(dataDir)).toThrow("Nothing was deleted. If the counter's window is open, close it")
  expect(readdirSync(dataDir).sort()).toEqual(before)
})

test('wherever a start is cut short, the next one finds all data or none', () => {
  // Three names move into `leaving`, then `leaving` becomes `gone`: with 0 to 3 moves allowed all
  // data returns, with 4 or 5 none is left.
  const left = Array.from({ length: 6 }, (_, moves) => {
    const dataDir = dataFolder()
    vi.mocked(rename).mockImplementation((from, to) => {
      // Later moves fail too, so `forget` can't put anything back itself, as if its process had
      // ended.
      if (moves-- <= 0) throw new Error('cut short')
      renameSync(from, to)
    })
    try {
      forget(dataDir)
    } catch {}
    vi.mocked(rename).mockImplementation(renameSync)
    settle(dataDir)
    return readdirSync(dataDir).sort()
  })
  const none = ['secrets.json', 'settings.json']
  expect(left).toEqual([before, before, before, before, none, none])
})
