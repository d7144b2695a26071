import { spawnSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { rename } from '../host/rename.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const packagesOf = (file) => JSON.parse(readFileSync(root + file, 'utf8')).packages

/** Installs the packages when the installed tree is not the one that the lock file describes. */
export function installMissing() {
  expectNode(JSON.parse(readFileSync(`${root}package.json`, 'utf8')).engines.node)
  if (isInstalled()) return
  console.log('Installing packages, which takes about a minute ...')
  const draft = join(root, 'dist', `packages.${process.pid}`)
  mkdirSync(draft, { recursive: true })
  for (const file of ['package.json', 'package-lock.json']) copyFileSync(join(root, file), join(draft, file))
  // An npm that is interrupted leaves half-unpacked packages behind, so none counts before all are whole.
  const { status } = runNpm(['ci', '--no-audit', '--no-fund', '--loglevel=error'], draft)
  if (status !== 0) throw new Error('The packages could not be installed. npm needs a connection to its registry.')
  rmSync(join(root, 'node_modules'), { recursive: true, force: true })
  rename(join(draft, 'node_modules'), join(root, 'node_modules'))
  removeDrafts()
}

function removeDrafts() {
  const drafts = readdirSync(join(root, 'dist')).filter((name) => name.startsWith('packages.'))
  try {
    for (const name of drafts) rmSync(join(root, 'dist', name), { recursive: true })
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

function isInstalled() {
  if (!existsSync(`${root}node_modules/.package-lock.json`)) return false
  const installed = packagesOf('node_modules/.package-lock.json')
  return Object.entries(packagesOf('package-lock.json')).every(([path, entry]) => {
    if (path === '') return true
    return installed[path] ? installed[path].version === entry.version : isForOthers(entry)
  })
}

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
