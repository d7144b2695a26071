/*
 * Runs a copy of the installer in a temporary folder and checks what ends up in its
 * `node_modules`. No real npm is called: `npm_execpath` points at a fake script, which the
 * installer runs with Node because the path ends in ".js".
 */
import { spawnSync } from 'node:child_process'
import { copyFileSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { expect, onTestFinished, test } from 'vitest'

const root = fileURLToPath(new URL('..', import.meta.url))

/**
 * Each fake unpacks a folder `new` and ends with status 0. Only `does` decides whether it also
 * writes the list by which the installer knows a whole tree.
 */
const npmThat = (does: string) => `
  import { mkdirSync, writeFileSync } from 'node:fs'
  mkdirSync('node_modules/new', { recursive: true })
  ${does}`
const losesItsConnection = npmThat(`console.error('npm error Exit handler never called!')`)
const installs = npmThat(
  `writeFileSync('node_modules/.package-lock.json', '{ "packages": { "new": { "version": "2" } } }')`,
)

test('an install replaces the packages only when all are there, whatever npm calls a success', () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvana-install-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const path of ['scripts', 'host', 'node_modules/old']) mkdirSync(join(folder, path), { recursive: true })
  for (const file of ['scripts/install.mjs', 'host/rename.mjs']) copyFileSync(join(root, file), join(folder, file))
  writeFileSync(join(folder, 'package.json'), '{ "type": "module", "engines": { "node": ">=20.19" } }')
  // The version has to match the one that `installs` writes, or the second install would fail as
  // well.
  writeFileSync(join(folder, 'package-lock.json'), '{ "packages": { "": {}, "new": { "version": "2" } } }')

  const installWith = (npm: string) => {
    const fake = join(folder, 'npm.js')
    writeFileSync(fake, npm)
    const program = `import('./scripts/install.mjs').then(({ installMissing }) => installMissing())`
    const env = { ...process.env, npm_execpath: fake }
    return spawnSync(process.execPath, ['-e', program], { cwd: folder, env, encoding: 'utf8' }).stderr
  }
  expect(installWith(losesItsConnection)).toContain('npm needs a connection to its registry')
  expect(readdirSync(join(folder, 'node_modules'))).toEqual(['old'])
  // Starts from what the failed attempt left, with `old` still in place.
  expect(installWith(installs)).toBe('')
  expect(readdirSync(join(folder, 'node_modules'))).toEqual(['.package-lock.json', 'new'])
})
