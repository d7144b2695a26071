import { tellFailure } from '../../platform/tellFailure'
import type { AppAction, RootState } from '../../store'
import { takeAskers, type AnsweredJob } from '../../store/commands/answers'
import type { Job, JobContext } from './context'

/** What a screen can ask the database for, by a flag or value in the store. */
export interface Command {
  /**
   * - "toggle": every turn of the flag is a request, so that one made while the job is at work isn't lost;
   * - "flag": a request raises it, and it stays up for as long as the job works;
   * - "value": every change is a request.
   */
  kind: 'toggle' | 'flag' | 'value'
  watched(state: RootState): unknown
  job: Job
  /** Turns the toggle. */
  turn?: AppAction
  /** Dispatched when the job ends, also after a failure, to clear the request's parameters. */
  reset: readonly AppAction[]
}

interface Lane extends Command {
  name: string
  known: unknown
  waiting: (RootState | null)[]
  isBusy: boolean
  /** Resolves when the requests made so far are done. */
  work: Promise<void>
}

/**
 * Runs every request once and with its own parameters, after the handler that made it: never inside a dispatch or an
 * open write. Requests of one command follow one another, different commands don't wait. Staff are told of a failure,
 * and the command is ready for the next press.
 */
export function runCommands(context: JobContext, commands: Readonly<Record<string, Command>>): () => void {
  const { store } = context
  let before = store.getState()
  let isOver = false
  const lanes = Object.entries(commands).map(([name, command]): Lane => {
    const known = command.kind === 'value' ? command.watched(before) : false
    return { ...command, name, known, waiting: [], isBusy: false, work: Promise.resolve() }
  })

  const look = () => {
    const state = store.getState()
    for (const lane of lanes) {
      const value = lane.watched(state)
      if (value === lane.known) continue
      lane.known = value
      if (lane.kind === 'flag' && !value) continue
      // A toggle is turned last, when its parameters are in place. A plain flag is raised together with its data, in
      // any order, so the store is read when the handler is through.
      const asked = lane.kind === 'toggle' ? before : null
      queueMicrotask(() => {
        lane.waiting.push(asked)
        if (!lane.isBusy) lane.work = workOff(lane)
      })
    }
    before = state
  }

  const requestsOf = async (name: AnsweredJob) => lanes.find((lane) => lane.name === name)?.work

  const workOff = async (lane: Lane) => {
    lane.isBusy = true
    while (lane.waiting.length && !isOver) {
      const asked = lane.waiting.shift()
      const answer = takeAskers(store.dispatch, lane.name)
      turn(lane, true)
      try {
        const ending = lane.job({ ...context, requestsOf }, asked ?? store.getState())
        if (ending) await ending
        void context.realm.announced().then(() => answer(true))
      } catch (error) {
        tellFailure(lane.name, error)
        answer(false)
      }
      for (const action of lane.reset) store.dispatch(action)
      turn(lane, false)
    }
    lane.isBusy = false
  }

  /** Turns the toggle to this side if it is on the other, without that counting as a request. */
  const turn = (lane: Lane, up: boolean) => {
    if (!lane.turn || lane.known === up) return
    lane.known = up
    store.dispatch(lane.turn)
  }

  const unsubscribe = store.subscribe(look)
  look()
  return () => {
    isOver = true
    unsubscribe()
  }
}
