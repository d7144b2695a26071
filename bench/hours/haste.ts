/**
 * Runs in a page ahead of the app and compresses its time: the waits that staff sit through pass ten times as fast,
 * and so do heartbeats and the slow polls. Time-outs stay, as the server is no quicker than usual. The app's timers
 * tick in a worker, which Playwright's clock doesn't reach.
 */
export function haste(): void {
  const hurried = (ms: number, repeats: boolean) => ((repeats ? ms >= 10_000 : ms >= 300 && ms < 5000) ? ms / 10 : ms)

  const { postMessage } = Worker.prototype
  Worker.prototype.postMessage = function (this: Worker, timer: { ms?: number; repeat: boolean }) {
    postMessage.call(this, timer.ms ? { ...timer, ms: hurried(timer.ms, timer.repeat) } : timer)
  }
  const wait = window.setTimeout
  Object.assign(window, { setTimeout: (run: () => void, ms = 0) => wait(run, hurried(ms, false)) })
}
