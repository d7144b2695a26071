import type { DocketTag, PrinterTrouble, SlipOutcome, SlipWaits } from '../common/hostCalls'
import { newUuid } from '../common/randomText'
import { string } from '../i18n'
import { callHost } from './host'
import { nativePrinting } from './nativePrinting'
import { wait } from './timers'
import { showToast } from './toast'

const askAgainAfter = { printing: 500, waiting: 2000 }
/** A host that starts again is back by then, and knows what it has printed. */
const hostRestart = 20_000

export interface Slip {
  /** The same id is printed once, however often it is handed over. */
  id: string
  address: string
  bytes: readonly number[]
  docket?: DocketTag
}

/** Puts bytes on paper at once or not at all. */
export async function printBytes(address: string, bytes: readonly number[]): Promise<SlipOutcome> {
  const id = newUuid()
  return outcomeOf(id, (await handToHost({ id, address, bytes })) ?? unanswered)
}

/**
 * Ends when the host has the slip in its line; slips that are handed over one after another print in that order. Null
 * without an answer.
 */
export const handToHost = (slip: Slip): Promise<SlipOutcome | SlipWaits | null> =>
  callHost('printSlip', { ...slip, bytes: inBase64(slip.bytes) }).catch(() => null)

/** The host may have a slip all the same: asking for its outcome will tell. */
export const unanswered: SlipWaits = { waitsFor: null }

/**
 * Asks until the outcome is there. A browser keeps no more than six requests open at a time: were they held until a
 * jammed printer prints again, the whole app would stand still with it.
 */
export async function outcomeOf(
  id: string,
  known: SlipOutcome | SlipWaits,
  onWait?: (trouble: PrinterTrouble) => void,
): Promise<SlipOutcome> {
  let state = known
  let lastHeard = Date.now()
  while ('waitsFor' in state) {
    const { waitsFor } = state
    if (waitsFor) onWait?.(waitsFor)
    await wait(askAgainAfter[waitsFor ? 'waiting' : 'printing'])
    try {
      state = await callHost('slipOutcome', { id })
      lastHeard = Date.now()
    } catch {
      if (Date.now() - lastHeard > hostRestart) return { printed: false, trouble: 'host' }
    }
  }
  return state
}

/** Whether a slip is printed by now, whichever device has handed it over. */
export async function isOnPaper(id: string): Promise<boolean> {
  const state = await callHost('slipOutcome', { id }).catch(() => null)
  return state !== null && 'printed' in state && (state.printed || state.trouble === 'replaced')
}

/** Whether the printer at a network or Bluetooth address would take a slip now. Fails when the host can't tell. */
export const connectToPrinter = (address: string): Promise<boolean> => callHost('isPrinterReachable', { address })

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
