import { setTimeout as delay } from 'node:timers/promises'
import { version } from '../package.json'
import type { HostCalls } from '../src/common/hostCalls'
import { ping } from './ping'
import type { Printers } from './printers'

export type Capabilities = {
  [N in keyof HostCalls]: (args: HostCalls[N]['args']) => Promise<HostCalls[N]['reply']>
}

/** A window waits this many milliseconds for its slip, and later asks what became of it. */
const shortWait = 300

/**
 * What paired windows may ask for, by name. The values that come from them are made text here: a number in the place of
 * an address would break the lists in which slips wait for their printers.
 */
export function createCapabilities(printers: Printers): Capabilities {
  return {
    ping: ({ host, timeout }) => ping(host, timeout),
    async printSlip({ id, address, bytes, docket }) {
      const job = { id: `${id}`, address: `${address}`, docket, bytes: Buffer.from(`${bytes}`, 'base64') }
      await Promise.race([printers.print(job), delay(shortWait)])
      return printers.stateOf(job.id)
    },
    slipOutcome: async ({ id }) => printers.stateOf(`${id}`),
    isPrinterReachable: ({ address }) => printers.isReachable(`${address}`),
    hasBluetooth: async () => printers.hasBluetooth(),
    servedVersion: async () => version,
  }
}
