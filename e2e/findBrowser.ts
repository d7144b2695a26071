import { spawnSync } from 'node:child_process'
import { installedBrowser } from '../host/browser'

/** A browser for the tests. On Debian it is installed if the run may do that, else the run ends with what to do. */
export function findBrowser(): string {
  const browser = installedBrowser() ?? installChromium()
  if (browser) return browser
  throw new Error(
    'The browser tests need Chromium or Chrome. Install it (on Debian: apt install chromium), or name it in BROWSER_PATH.',
  )
}

function installChromium(): string | undefined {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return undefined
  console.log('Installing Chromium for the browser tests ...')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  for (const task of [
    ['update', '-qq'],
    ['install', '-y', '-qq', '--no-install-recommends', 'chromium'],
  ]) {
    spawnSync('apt-get', task, { stdio: ['ignore', 'ignore', 'inherit'], env })
  }
  return installedBrowser()
}
