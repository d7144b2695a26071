import { after } from '../../../platform/timers'

type Step = () => void

/** Runs steps in order: at once, or, while a long piece of work is being done in steps, after it. */
export class Steps {
  private readonly waiting: Step[] = []

  get isBusy(): boolean {
    return this.waiting.length > 0
  }

  inTurn(step: Step): void {
    if (this.isBusy) this.waiting.push(step)
    else step()
  }

  /** Runs the step after all that wait, and not before the window could draw and react. */
  later(step: Step): void {
    if (!this.isBusy) after(0, this.next)
    this.waiting.push(step)
  }

  /** Runs these steps before all that wait. Between two of them the window can draw and react. */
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
