import { setTimeout as delay } from 'node:timers/promises'
import { version } from '../package.json'
import type { HostCalls, SlipOutcome } from '../src/common/hostCalls'
import { ping } from './ping'
import type { Printers } from './printers'

export type Capabilities = {
  [N in keyof HostCalls]: (args: HostCalls[N]['args']) => Promise<HostCalls[N]['reply']>
}

/** Slips that take longer are asked for again. */
const shortWait = 300

/** What paired windows may ask for, by name. */
export function createCapabilities(printers: Printers): Capabilities {
  return {
    ping: ({ host, timeout }) => ping(host, timeout),
    printSlip: ({ id, address, bytes }) => soon(printers.print({ id, address, bytes: Buffer.from(bytes, 'base64') })),
    slipOutcome: ({ id }) => soon(printers.outcomeOf(id), 0),
    isPrinterReachable: ({ address }) => printers.isReachable(address),
    hasBluetooth: async () => printers.hasBluetooth(),
    servedVersion: async () => version,
  }
}

const soon = (outcome: Promise<SlipOutcome>, limit = shortWait): Promise<SlipOutcome | null> =>
  Promise.race([outcome, delay(limit, null)])
