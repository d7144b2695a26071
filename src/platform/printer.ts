import type { SlipOutcome } from '../common/hostCalls'
import { newUuid } from '../common/randomText'
import { string } from '../i18n'
import { callHost } from './host'
import { nativePrinting } from './nativePrinting'
import { after } from './timers'
import { showToast } from './toast'

const askAgainAfter = 500
/** A host that starts again is back by then, and knows what it has printed. */
const hostRestart = 20_000

/**
 * Puts the bytes of one slip on paper, and rejects when they did not get there. The same id is printed once, however
 * often it is handed over.
 */
export async function printBytes(address: string, bytes: readonly number[], id = newUuid()): Promise<void> {
  const handedOver = await callHost('printSlip', { id, address, bytes: inBase64(bytes) })
  const outcome = handedOver ?? (await outcomeOf(id))
  if (!outcome.printed) throw new Error(outcome.error)
}

/**
 * Asks until the outcome is there. A browser keeps no more than six requests open at a time: were they held until a
 * jammed printer prints again, the whole app would stand still with it.
 */
async function outcomeOf(id: string): Promise<SlipOutcome> {
  let lastHeard = Date.now()
  for (;;) {
    await new Promise<void>((resolve) => after(askAgainAfter, resolve))
    try {
      const outcome = await callHost('slipOutcome', { id })
      if (outcome) return outcome
      lastHeard = Date.now()
    } catch (error) {
      if (Date.now() - lastHeard > hostRestart) throw error
    }
  }
}

/** Whether the printer at a network or Bluetooth address would take a slip now. */
export const connectToPrinter = (address: string): Promise<boolean> =>
  callHost('isPrinterReachable', { address }).catch(() => false)

/** The iOS module looks after its printers by itself. */
export const isBluetoothOn = async (): Promise<boolean> => nativePrinting !== null || callHost('hasBluetooth', null)

/** A page can't open the system's settings: while Bluetooth is off, staff are asked to go there. */
export async function openBluetoothSettings(): Promise<void> {
  if (!(await isBluetoothOn().catch(() => true))) showToast(string('turnOnBluetooth'))
}

function inBase64(bytes: readonly number[]): string {
  const text: string[] = []
  // Spreading a whole picture at once would overflow the stack.
  for (let at = 0; at < bytes.length; at += 8192) text.push(String.fromCharCode(...bytes.slice(at, at + 8192)))
  return btoa(text.join(''))
}
