import { spawn } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'microsoft-edge']
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Google\\Chrome\\Application\\chrome.exe',
  // Where Chrome lies when one user has installed it without an administrator.
  `${process.env.LOCALAPPDATA}\\Google\\Chrome\\Application\\chrome.exe`,
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

/** The path of an installed Chromium or Chrome; `BROWSER_PATH` names another one. */
export function installedBrowser(): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const candidates = names.flatMap((name) => folders.map((folder) => join(folder, name)))
  return [process.env.BROWSER_PATH, ...candidates, ...usualPlaces].find(isProgram)
}

function isProgram(path: string | undefined): boolean {
  try {
    accessSync(path ?? '', constants.X_OK)
    return true
  } catch {
    return false
  }
}

/** Opens the counter's window, with a profile of its own so that it may play its sounds without being touched first. */
export function openCounterWindow(address: string, profileDir: string): void {
  const browser = installedBrowser()
  if (!browser) return openAnyBrowser(address)
  const options = [
    `--app=${address}`,
    `--user-data-dir=${profileDir}`,
    '--autoplay-policy=no-user-gesture-required',
    '--no-first-run',
    '--no-default-browser-check',
  ]
  // Chromium's sandbox doesn't work for root.
  if (process.getuid?.() === 0) options.push('--no-sandbox')
  start(browser, options)
}

function openAnyBrowser(address: string): void {
  if (process.platform === 'win32') start('cmd', ['/c', 'start', '', address])
  else start(process.platform === 'darwin' ? 'open' : 'xdg-open', [address])
}

/** The address is printed too, so a browser that doesn't open is no reason to stop. */
function start(program: string, options: string[]): void {
  const child = spawn(program, options, { stdio: 'ignore' })
  child.on('error', () => {})
  child.unref()
}

export const hasDesktop = () =>
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
