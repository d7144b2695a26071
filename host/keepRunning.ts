import type { ChildProcess } from 'node:child_process'
import type { Ready, Report } from './service'

/** A program that takes longer hangs. */
export const secondsToClose = 15
const pace = 3000

/**
 * Keeps one program running. If it ends after a while it starts again at once; if it keeps failing, every three
 * seconds.
 */
export function keepRunning(program: string, start: () => ChildProcess, millisecondsApart = pace) {
  let child: ChildProcess | null = null
  let nextRun: NodeJS.Timeout | undefined
  let isClosing = false
  let told = ''
  let onReady: (ready: Ready) => void
  let onFirstRun: (ready: Ready | null) => void
  const ready = new Promise<Ready>((resolve) => (onReady = resolve))
  const firstRun = new Promise<Ready | null>((resolve) => (onFirstRun = resolve))

  function run() {
    const startedAt = performance.now()
    let failure = ''
    child = start()
    child.stdout?.on('data', (text) => process.stdout.write(text))
    child.stderr?.on('data', (text) => process.stderr.write(text))
    child.on('error', ({ message }) => (failure = message))
    child.once('exit', () => (child = null))
    child.once('message', (report: Report) => {
      if ('failure' in report) return void (failure = report.failure)
      onReady(report)
      onFirstRun(report)
    })
    child.once('close', (code) => {
      child = null
      if (isClosing) return
      const ranFor = performance.now() - startedAt
      const end = code === 0 ? 'ended' : 'broke down'
      const trouble = failure ? `does not start: ${failure}` : `${end} and starts again.`
      if (trouble.split('\n')[0] !== told || ranFor > 60_000) console.error(`The ${program} ${trouble}`)
      told = trouble.split('\n')[0]
      onFirstRun(null)
      nextRun = setTimeout(run, Math.max(0, millisecondsApart - ranFor))
    })
  }
  run()

  return {
    /** Resolves once the program runs, after however many tries. */
    ready,
    /** Resolves with the first try, to null if that failed. */
    firstRun,
    async close() {
      isClosing = true
      clearTimeout(nextRun)
      const running = child
      if (!running) return
      const gone = new Promise((resolve) => running.once('exit', resolve))
      const patience = setTimeout(() => running.kill('SIGKILL'), secondsToClose * 1000)
      // Windows has no signal that lets a program close by itself.
      if (running.connected) running.disconnect()
      await gone
      clearTimeout(patience)
    },
  }
}
