import { commands } from './commands'
import type { JobContext } from './context'
import { runCommands as run } from './runCommands'

export type { JobContext } from './context'
export { getAsyncOrderNo, getOnlineOrderNo } from './orderNumbers'

/** Does what screens ask the database for, from now until the returned function is called. */
export const runCommands = (context: JobContext): (() => void) => run(context, commands)
