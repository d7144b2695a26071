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
  const { dockets } = printers
  return {
    ping: ({ host, timeout }) => ping(host, timeout),
    async printSlip(slip) {
      const id = `${slip.id}`
      const printing = printers.print({ ...slip, id, address: `${slip.address}`, bytes: `${slip.bytes}` })
      await Promise.race([printing, delay(shortWait)])
      return printers.stateOf(id)
    },
    slipOutcome: async ({ id }) => printers.stateOf(`${id}`),
    lostDockets: async () => dockets.lost,
    printAgain: async ({ id }) => (dockets.printAgain(id), null),
    strikeOff: async ({ id }) => (dockets.strikeOff(id), null),
    moveCounter: async ({ counterId, address }) => (dockets.moveCounter(counterId, `${address}`), null),
    isPrinterReachable: ({ address }) => printers.isReachable(`${address}`),
    hasBluetooth: async () => printers.hasBluetooth(),
    servedVersion: async () => version,
  }
}
