import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { rename } from '../host/rename.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const own = join(root, 'node_modules')

/** Installs the packages when the installed tree is not the one that the lock file describes. */
export function installMissing() {
  expectNode(JSON.parse(readFileSync(`${root}package.json`, 'utf8')).engines.node)
  if (isWhole(own)) return
  console.log('Installing packages, which takes about a minute ...')
  const draft = join(root, 'dist', `packages.${process.pid}`)
  mkdirSync(draft, { recursive: true })
  for (const file of ['package.json', 'package-lock.json']) copyFileSync(join(root, file), join(draft, file))
  // An npm that is interrupted leaves half-unpacked packages behind, and some versions call that a success.
  const { status } = runNpm(['ci', '--no-audit', '--no-fund', '--loglevel=error'], draft)
  const packages = join(draft, 'node_modules')
  if (status !== 0 || !isWhole(packages)) {
    throw new Error('The packages could not be installed. npm needs a connection to its registry.')
  }
  moveAway(own, join(draft, 'replaced'))
  rename(packages, own)
  removeDrafts()
}

function moveAway(folder, place) {
  try {
    if (existsSync(folder)) rename(folder, place)
  } catch (cause) {
    // Windows lets nobody move what a running program has open.
    throw new Error(`Close CorvanaPartner before an update, then start it again.\n${cause.message}`, { cause })
  }
}

function removeDrafts() {
  const drafts = readdirSync(join(root, 'dist')).filter((name) => name.startsWith('packages.'))
  try {
    for (const name of drafts) rmSync(join(root, 'dist', name), { recursive: true, maxRetries: 5 })
  } catch {
    // An interrupted npm goes on for a while in its folder; the next install clears that away.
  }
}

/** `wanted`: ">=20.19". An older one would stop at the first word that it doesn't know. */
function expectNode(wanted) {
  const [major, minor] = wanted.match(/\d+/g).map(Number)
  const [ownMajor, ownMinor] = process.versions.node.split('.').map(Number)
  if (ownMajor > major || (ownMajor === major && ownMinor >= minor)) return
  throw new Error(`CorvanaPartner needs Node.js ${major}.${minor} or newer. This is ${process.versions.node}.`)
}

/** Whether the folder holds what the lock file describes. npm lists there what it has installed, once all of it is. */
function isWhole(folder) {
  const list = join(folder, '.package-lock.json')
  if (!existsSync(list)) return false
  const installed = packagesOf(list)
  return Object.entries(packagesOf(join(root, 'package-lock.json'))).every(([path, entry]) => {
    if (path === '') return true
    return installed[path] ? installed[path].version === entry.version : isForOthers(entry)
  })
}

const packagesOf = (file) => JSON.parse(readFileSync(file, 'utf8')).packages

/** Optional packages for other platforms stay away, and so does what only they need. */
function isForOthers({ optional, os, cpu, libc }) {
  const fitsHere = os?.includes(process.platform) && cpu?.includes(process.arch) && (libc?.includes(ownLibc()) ?? true)
  return optional && !fitsHere
}

const ownLibc = () => (process.report.getReport().header.glibcVersionRuntime ? 'glibc' : 'musl')

function runNpm(args, folder) {
  const options = { cwd: folder, stdio: 'inherit' }
  const cli = process.env.npm_execpath
  return cli?.endsWith('.js')
    ? spawnSync(process.execPath, [cli, ...args], options)
    : spawnSync('npm', args, { ...options, shell: process.platform === 'win32' })
}
