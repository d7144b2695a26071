import { newUuid } from '../common/randomText'
import { callHost } from './host'
import { nativePrinting } from './nativePrinting'
import { after } from './timers'

const ASK_AGAIN_AFTER = 500

/**
 * Puts the bytes of one slip on paper, and rejects when they did not get there. The same id is printed once, however
 * often it is handed over.
 */
export async function printBytes(address: string, bytes: readonly number[], id = newUuid()): Promise<void> {
  let outcome = await callHost('printSlip', { id, address, bytes: inBase64(bytes) })
  // A browser keeps no more than six requests open at a time. Were they held until a jammed printer prints again, the
  // whole app would stand still with it.
  while (outcome === null) {
    await new Promise<void>((resolve) => after(ASK_AGAIN_AFTER, resolve))
    outcome = await callHost('slipOutcome', { id })
  }
  if (!outcome.printed) throw new Error(outcome.error)
}

/** The iOS module looks after its printers by itself. */
export const isBluetoothOn = async (): Promise<boolean> => nativePrinting !== null || callHost('hasBluetooth', null)

export const isPrinterReachable = (address: string): Promise<boolean> => callHost('isPrinterReachable', { address })

function inBase64(bytes: readonly number[]): string {
  const text: string[] = []
  // Spreading a whole picture at once would overflow the stack.
  for (let at = 0; at < bytes.length; at += 8192) text.push(String.fromCharCode(...bytes.slice(at, at + 8192)))
  return btoa(text.join(''))
}
