import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const packagesOf = (file) => JSON.parse(readFileSync(root + file, 'utf8')).packages

/** Installs the packages when the installed tree is not the one that the lock file describes. */
export function installMissing() {
  if (isInstalled()) return
  console.log('Installing packages, which takes about a minute ...')
  // --no-save: what is installed follows the lock file and never rewrites it.
  const { status } = runNpm(['install', '--no-save', '--no-audit', '--no-fund', '--loglevel=error'])
  if (status !== 0) throw new Error('The packages could not be installed. npm needs a connection to its registry.')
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

function runNpm(args) {
  const options = { cwd: root, stdio: 'inherit' }
  const cli = process.env.npm_execpath
  return cli?.endsWith('.js')
    ? spawnSync(process.execPath, [cli, ...args], options)
    : spawnSync('npm', args, { ...options, shell: process.platform === 'win32' })
}
