import { after } from '../../../platform/timers'

type Step = () => void

/** Does things in the order in which they came: at once, unless a long piece of work is being done in steps. */
export class Steps {
  private readonly waiting: Step[] = []

  get isBusy(): boolean {
    return this.waiting.length > 0
  }

  inTurn(step: Step): void {
    if (this.isBusy) this.waiting.push(step)
    else step()
  }

  /** After all that waits, and not before the window has had a turn. */
  later(step: Step): void {
    if (!this.isBusy) after(0, this.next)
    this.waiting.push(step)
  }

  /** Before all that waits; between two steps the window draws and answers. */
  spread(steps: readonly Step[]): void {
    if (!this.isBusy) after(0, this.next)
    this.waiting.unshift(...steps)
  }

  clear(): void {
    this.waiting.length = 0
  }

  private next = (): void => {
    const step = this.waiting.shift()
    if (this.isBusy) after(0, this.next)
    step?.()
  }
}
