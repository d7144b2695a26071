import { setTimeout as delay } from 'node:timers/promises'
import { version } from '../package.json'
import type { HostCalls, SlipToPrint } from '../src/common/hostCalls'
import { ping } from './ping'
import type { Printers } from './printers'
import { docketTag, readAs, slipId, slipShape, text, texts } from './printers/readSlip'

export type Capabilities = {
  [N in keyof HostCalls]: (args: HostCalls[N]['args']) => Promise<HostCalls[N]['reply']>
}

/** A window waits this many milliseconds for its slip, and later asks what became of it. */
const shortWait = 300

/** What paired windows may ask for, by name. What they say is read here: a wrong value could stop the host later. */
export function createCapabilities(printers: Printers): Capabilities {
  const { dockets } = printers
  async function printSlip(asked: SlipToPrint) {
    const slip = readAs(slipShape, asked)
    if (!slip.id) throw new TypeError('A slip needs an id')
    await Promise.race([printers.print(slip), delay(shortWait)])
    return printers.stateOf(slip.id)
  }
  return {
    ping: ({ host, timeout }) => ping(host, timeout),
    printSlip,
    printDockets: ({ dockets: asked }) => Promise.all(asked.map(printSlip)),
    slipOutcome: async ({ id }) => printers.stateOf(slipId(id)),
    lostDockets: async () => dockets.lost,
    printAgain: async ({ id }) => (dockets.printAgain(slipId(id)), null),
    strikeOff: async ({ id, docket }) => (dockets.strikeOff(slipId(id), docketTag(docket)), null),
    callOff: async ({ ids }) => (dockets.callOff(texts(ids) ?? []), null),
    moveCounter: async ({ counterId, address }) => (dockets.moveCounter(text(counterId), text(address)), null),
    printerTrouble: ({ address }) => printers.troubleAt(text(address)),
    isPrinterReachable: async ({ address }) => !(await printers.troubleAt(text(address))),
    hasBluetooth: async () => printers.hasBluetooth(),
    servedVersion: async () => version,
  }
}
