/** Ticks for `timers`: a page's own timers come once a minute while its window is hidden, a worker's stay on time. */
export type TimerRequest = { id: number; ms: number; repeat: boolean } | { id: number; stop: true }

const running = new Map<number, ReturnType<typeof setInterval>>()

self.onmessage = ({ data }: MessageEvent<TimerRequest>) => {
  const tick = () => self.postMessage(data.id)
  if ('stop' in data) {
    clearInterval(running.get(data.id))
    running.delete(data.id)
  } else {
    running.set(data.id, data.repeat ? setInterval(tick, data.ms) : setTimeout(tick, data.ms))
  }
}
