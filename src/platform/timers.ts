import type { TimerRequest } from './timerWorker'

const waiting = new Map<number, () => void>()
let worker: Worker | null = null
let lastId = 0

/** Runs again and again, also while the window is hidden. Returns what ends it. */
export const every = (ms: number, run: () => void): (() => void) => start(ms, true, run)

/** Runs once, on time also while the window is hidden. Returns what calls it off. */
export const after = (ms: number, run: () => void): (() => void) => start(ms, false, run)

export const wait = (ms: number): Promise<void> => new Promise((resolve) => after(ms, resolve))

function start(ms: number, repeat: boolean, run: () => void): () => void {
  const id = ++lastId
  const stop = () => {
    if (waiting.delete(id)) send({ id, stop: true })
  }
  waiting.set(id, () => {
    if (!repeat) stop()
    run()
  })
  send({ id, ms, repeat })
  return stop
}

function send(request: TimerRequest): void {
  if (!worker) {
    worker = new Worker(new URL('./timerWorker.ts', import.meta.url), { type: 'module' })
    // A tick may already be under way when its timer is stopped.
    worker.onmessage = ({ data: id }: MessageEvent<number>) => waiting.get(id)?.()
  }
  worker.postMessage(request)
}
