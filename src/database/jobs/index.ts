import { catchUpOnCarts } from './carts'
import { commands } from './commands'
import type { JobContext } from './context'
import { runCommands as run } from './runCommands'

export type { JobContext } from './context'
export { getOnlineOrderNo } from './orderNumbers'

/** Does what screens ask the database for, from now until the returned function is called. */
export function runCommands(context: JobContext): () => void {
  catchUpOnCarts(context.store)
  return run(context, commands)
}
