import type { HostCalls } from '../src/common/hostCalls'
import { ping } from './ping'

type Capabilities = {
  [N in keyof HostCalls]: (args: HostCalls[N]['args']) => Promise<HostCalls[N]['reply']>
}

/** What paired windows may ask for, by name. */
export const capabilities: Capabilities = {
  ping: ({ host, timeout }) => ping(host, timeout),
}
