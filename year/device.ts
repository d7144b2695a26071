import { WebSocket } from 'ws'
import type { Chance } from '../backend/sample/random'
import type { Settings } from '../src/common/config'
import type { SocketListener, SyncSocket } from '../src/platform/syncSocket'
import { dateOf, now, speed } from './clock'
import type { StepName } from './history'
import type { Till } from './page/app'
import type { buildApp } from './page/build'
import type { Machine } from './page/machine'
import { hostIsAway } from './printers'
import type { Step } from './steps/step'

type App = Awaited<ReturnType<typeof buildApp>>

/** A tablet with its disk. Its page can end at any moment and be started again; the disk stays. */
export class Device {
  isOnline = true
  /** Its clock is so many milliseconds ahead of the server's. */
  skew = 0
  till: Till | null = null
  /** The next answer of a service won't arrive. */
  losesAnswer = false
  /** When the server's last message came, by the real stopwatch. */
  heardAt = 0
  /** What staff have read on it. */
  readonly told: string[] = []
  readonly failures: string[] = []
  private readonly disk: Machine['disk'] = { plain: new Map(), secret: new Map(), files: new Map() }
  private page: ReturnType<App> | null = null
  private endPage = () => {}
  private line: WebSocket | null = null

  constructor(
    readonly id: string,
    private readonly app: App,
    private readonly settings: Settings,
    private readonly callHost: Machine['callHost'],
  ) {}

  logIn(session: object, syncToken: string): void {
    this.disk.secret.set('storage_Key', JSON.stringify(session))
    this.disk.secret.set(`syncUser/${this.settings.realmProjectKey}`, syncToken)
  }

  async start(): Promise<Till> {
    const timers = new Set<NodeJS.Timeout>()
    let isOn = true
    this.endPage = () => {
      isOn = false
      for (const timer of timers) clearTimeout(timer)
      this.line?.terminate()
      this.till = null
    }
    const keep = (timer: NodeJS.Timeout) => (timers.add(timer), timer)
    const machine: Machine = {
      id: this.id,
      settings: this.settings,
      disk: this.disk,
      isOn: () => isOn,
      connect: (listener) => this.connect(listener),
      hostTime: () => Date.now(),
      callHost: async (name, args) => {
        if (!this.isOnline) throw hostIsAway()
        return this.callHost(name, args)
      },
      throughHost: (url) => (this.isOnline ? url : 'http://127.0.0.1:1/'),
      losesAnswer: () => {
        const isLost = this.losesAnswer || !this.isOnline
        this.losesAnswer = false
        return isLost
      },
      tell: (text) => void this.told.push(text),
      report: (error) => void this.failures.push(error instanceof Error ? (error.stack ?? '') : JSON.stringify(error)),
    }
    this.page = this.app({
      machineOfPage: machine,
      Date: dateOf(() => now() + this.skew),
      // The stopwatch, which nobody can set.
      performance: { now },
      setTimeout: (run: () => void, ms = 0) => keep(setTimeout(() => isOn && run(), ms / speed)),
      setInterval: (run: () => void, ms = 0) => keep(setInterval(() => isOn && run(), ms / speed)),
      console: { ...console, warn() {} },
    })
    this.till = await this.page.startApp()
    this.till.hearOfNetwork(this.isOnline)
    return this.till
  }

  /** Somebody comes to the till. */
  begin(step: StepName, chance: Chance): ReturnType<Step> {
    const [area, name] = step.split('.')
    const steps = this.page!.steps as unknown as Record<string, Record<string, Step>>
    return steps[area][name](this.till!, chance)
  }

  /** As from a crash: nothing is tidied up. */
  end(): void {
    this.endPage()
  }

  /** Its database is gone, unless something in it still waits for the server or a printer: that would be lost. */
  async loseDatabase(): Promise<void> {
    if (!this.isOnline || !this.till?.isSent() || this.till.isPrinting()) return
    this.end()
    this.disk.files.clear()
    // Nobody works with it before it has fetched everything anew.
    await this.start()
  }

  /** The next version of the app knows another field, and fetches all records anew. */
  update(): void {
    this.end()
    for (const file of this.disk.files.values()) if (file.has('types')) file.set('types', '[]')
  }

  /** What the server says on this line gets lost from now on; what the till says arrives. */
  goDeaf(): void {
    this.line?.removeAllListeners('message')
  }

  setOnline(isOnline: boolean): void {
    this.isOnline = isOnline
    if (!isOnline) this.line?.terminate()
    this.till?.hearOfNetwork(isOnline)
  }

  private connect({ onOpen, onMessage, onClose }: SocketListener): SyncSocket {
    if (!this.isOnline) {
      setTimeout(onClose)
      return { send() {}, close() {} }
    }
    const socket = (this.line = new WebSocket(this.settings.syncUrl, { perMessageDeflate: false }))
    socket.on('open', onOpen)
    socket.on('message', (data) => {
      this.heardAt = performance.now()
      onMessage(String(data))
    })
    socket.on('close', onClose)
    socket.on('error', () => {})
    return { send: (text) => socket.send(text), close: () => socket.terminate() }
  }
}
