import { spawn, type ChildProcess } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from 'playwright-core'
import { build } from 'vite'
import { findBrowser } from '../findBrowser'

/** Serves a page without screens, always at the same address: browsers keep data per address. */
export async function servePage(entry: URL): Promise<{ address: string; close(): void }> {
  const output = await build({
    configFile: false,
    logLevel: 'error',
    resolve: { alias: { 'react-native': 'react-native-web' } },
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    worker: { format: 'es' },
    build: {
      write: false,
      target: 'chrome120',
      rolldownOptions: { input: fileURLToPath(entry), output: { entryFileNames: 'page.js' } },
    },
  })
  const files = new Map(
    (Array.isArray(output) ? output : [output]).flatMap((each) =>
      ('output' in each ? each.output : []).map((file) => [
        `/${file.fileName}`,
        file.type === 'chunk' ? file.code : file.source,
      ]),
    ),
  )
  const server: Server = createServer(({ url = '/' }, response) => {
    const file = files.get(url)
    response.setHeader('content-type', file ? 'text/javascript' : 'text/html')
    response.end(file ?? '<!doctype html><script type="module" src="/page.js"></script>')
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`, close: () => void server.close() }
}

/** A browser that is a process of its own, with a disk of its own: it can be killed, and go on from its disk. */
export class DeviceBrowser {
  page!: Page
  private readonly profile = mkdtempSync(join(tmpdir(), 'device-'))
  private process!: ChildProcess

  constructor(private readonly address: string) {}

  async open(): Promise<Page> {
    const portFile = join(this.profile, 'DevToolsActivePort')
    rmSync(portFile, { force: true })
    // The pipe carries nothing: it ends with the test run, and the browser with it.
    this.process = spawn(
      findBrowser(),
      [
        '--headless=new',
        '--no-sandbox',
        '--no-first-run',
        `--user-data-dir=${this.profile}`,
        '--remote-debugging-port=0',
        '--remote-debugging-pipe',
      ],
      { detached: true, stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] },
    )
    while (!existsSync(portFile) || !readFileSync(portFile, 'utf8').includes('\n')) await pause(20)
    const port = readFileSync(portFile, 'utf8').split('\n')[0]
    const [context] = (await chromium.connectOverCDP(`http://127.0.0.1:${port}`)).contexts()
    this.page = await context.newPage()
    this.page.on('pageerror', (error) => console.error('In the page:', error))
    await this.page.goto(this.address)
    await this.page.waitForFunction(() => 'isLoaded' in window)
    return this.page
  }

  /** All of its processes at once, in the middle of whatever they do. */
  async kill(): Promise<void> {
    const gone = new Promise((resolve) => this.process.once('exit', resolve))
    process.kill(-this.process.pid!, 'SIGKILL')
    await gone
  }

  async remove(): Promise<void> {
    await this.kill()
    rmSync(this.profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 100 })
  }
}
