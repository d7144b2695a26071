import type { AppStore, RootState } from '../../store'
import type { AnsweredJob } from '../../store/commands/answers'
import type { Realm } from '../engine/realm'

/** What the jobs work with. */
export interface JobContext {
  readonly store: AppStore
  readonly realm: Realm
  /** The restaurant account that this device is synced for. */
  readonly profile: { readonly restaurant_id: string; readonly user_id: string }
  /** Kicks the cash drawer open. */
  openDrawer?(kick: true): void
}

export interface RunningContext extends JobContext {
  /** Resolves when all requests that the command has had so far are done. */
  requestsOf(command: AnsweredJob): Promise<void>
}

/** Does what a screen asked for. `asked` is the store as it was then, so it holds the request's own parameters. */
export type Job = (context: RunningContext, asked: RootState) => void | Promise<void>
