import { setTimeout as pause } from 'node:timers/promises'
import type { BrowserContext, CDPSession, Page } from 'playwright-core'
import type { Chance } from '../../backend/sample/random'
import { keepPicture } from '../../e2e/keepPicture'
import { button, dapurPandan, lostDockets, readLostDockets, startWork, unfoldNotices, unlock } from '../../e2e/staff'
import { namingHelper } from '../atDesk'
import { booksOfDevice, type Books } from '../books'
import { until } from '../hours/until'

const ways = ['crash', 'close', 'reload'] as const

/** How long after a press its consequences are on their way. */
const aftermath = 3000

/** One thing that staff do, up to the press that decides. */
export interface Step<T> {
  act(page: Page): Promise<unknown>
  /** Milliseconds from the press to its effect. */
  takesEffectAfter?: number
  /** What tells staff that it has been done. */
  outcome(books: Books): T | undefined | false
}

/** A device whose page ends whenever staff have just pressed something. */
export class Device {
  page!: Page
  private session!: CDPSession
  /** How often the page has ended in each way. */
  readonly endings = { crash: 0, close: 0, reload: 0 }
  /** The notices of dockets that are not on paper. Staff read them and walk to the kitchen. */
  readonly notices: string[] = []
  readonly stumbles: string[] = []

  constructor(
    private readonly context: BrowserContext,
    private readonly address: string,
    private readonly chance: Chance,
  ) {}

  async start(): Promise<void> {
    await this.context.addInitScript(namingHelper)
    await this.openPage()
    await startWork(this.page)
    await this.books()
  }

  /** Whoever opens the page again looks first whether it has been done, and else does it again. */
  async seeThrough<T>({ act, takesEffectAfter = 0, outcome }: Step<T>): Promise<T> {
    for (let patience = 5; ;) {
      await this.readNotices()
      try {
        await act(this.page)
      } catch (error) {
        const [message, , awaited = ''] = `${error}`.split('\n')
        const picture = await keepPicture(this.page, 'stumble').catch(() => 'the page was gone')
        this.stumbles.push(`${message} ${awaited.trim()} (${picture})`)
        if (--patience === 0) throw error
      }
      // Most often while the write and what follows from it are under way.
      await pause(Math.max(0, takesEffectAfter - 300 + aftermath * this.chance.next() ** 2))
      await this.endPage()
      const done = outcome(await this.books())
      if (done) return done
    }
  }

  async readNotices(): Promise<void> {
    for (const text of await readLostDockets(this.page)) {
      await unfoldNotices(this.page)
      await button(lostDockets(this.page).filter({ hasText: text.split('\n')[0] }), 'Print not needed').tap()
      this.notices.push(text)
      await this.page.keyboard.press('Escape')
    }
  }

  private books(): Promise<Books> {
    return until('the orders on the desk', async () => {
      const books = await booksOfDevice(this.page).catch(() => null)
      return books !== null && books.orders.length > 0 && books
    })
  }

  private async endPage(): Promise<void> {
    const way = this.chance.pick(ways)
    this.endings[way]++
    if (way === 'reload') {
      await this.page.reload()
    } else {
      const ended = this.page
      if (way === 'crash') {
        const crashed = ended.waitForEvent('crash')
        this.session.send('Page.crash').catch(() => {})
        await crashed
      }
      await ended.close()
      await this.openPage()
    }
    await unlock(this.page, dapurPandan.pins.owner)
  }

  private async openPage(): Promise<void> {
    this.page = await this.context.newPage()
    this.session = await this.context.newCDPSession(this.page)
    await this.page.goto(this.address)
  }
}
