import { now } from '../common/clock'
import {
  docketPatience,
  type DocketTag,
  type LostDocket,
  type PrinterTrouble,
  type SlipOutcome,
  type SlipToPrint,
  type SlipWaits,
} from '../common/hostCalls'
import { newUuid } from '../common/randomText'
import { string } from '../i18n'
import { callHost, hostTime, lineIsOpen, type HostError } from './host'
import { nativePrinting } from './nativePrinting'
import { wait } from './timers'
import { showToast } from './toast'

const askAgainAfter = { printing: 500, waiting: 2000 }
/** A host that starts again is back by then, and knows what it has printed. */
const hostRestart = 20_000
/** A line that was cut is often back by then. A drawer that opens a minute later is worse than none. */
const soon = 10_000
/**
 * So long the host may take to answer. After a break the browser's few connections are dead, and a call that waits on
 * one of them keeps the next from trying another. A slow line gets more time at each try.
 */
const answersWithin = { atFirst: 2000, more: 500, atMost: 10_000 }

/** So long the host may ask a printer how it is. */
const tellsWithin = 6000

interface Slip extends Pick<SlipToPrint, 'id' | 'address' | 'isTest'> {
  bytes: readonly number[]
}

interface DocketSlip extends Slip {
  docket: DocketTag
  /** Its time, by `now()`. */
  until?: number
  /** Whether the kitchen may know of it by now. */
  isTold?(): boolean
  /** Whether staff have told the kitchen themselves. */
  isCalledOff?(): boolean
}

/** Puts bytes on paper at once or not at all. */
export async function printBytes(address: string, bytes: readonly number[], isTest = false): Promise<SlipOutcome> {
  const id = newUuid()
  return outcomeOf(id, await handToHost({ id, address, bytes, isTest }))
}

/**
 * Tries for some seconds until the host has the slip in its line. Slips that are handed over one after another print in
 * that order.
 */
export async function handToHost(slip: Slip): Promise<SlipOutcome | SlipWaits> {
  const until = now() + soon
  const bytes = inBase64(slip.bytes)
  for (let limit = answersWithin.atFirst; ; limit = longer(limit)) {
    try {
      return await callHost('printSlip', { ...slip, bytes, until: byHostTime(until) }, limit)
    } catch (cause) {
      if (isRefusal(cause) || now() >= until) return notTaken
    }
    await wait(limit / 4)
  }
}

const notTaken: SlipOutcome = { printed: false, trouble: 'host' }
const longer = (limit: number, by = answersWithin.more) => Math.min(limit + by, answersWithin.atMost)
const byHostTime = (time: number) => hostTime() + time - now()

interface Handing extends Omit<DocketSlip, 'bytes'> {
  bytes: string
  until: number
  onDone(state: SlipOutcome | SlipWaits): void
}

/** Dockets, in the order in which the kitchen must read of them. */
const onTheirWay = new Set<Handing>()
/**
 * So many letters go with one call. With the first go all that wait, and a line that is too weak for them gets the rest
 * across in smaller calls.
 */
const mostLetters = { atFirst: 500_000, afterwards: 80_000 }
/** How many such a line carries in a millisecond. */
const weakLine = 10
/** Counts the dockets. Whoever brings the latest sees to all that wait. */
let latest = 0

/**
 * Tries until the host has the docket, for as long as it takes. All that wait go with one call, and none waits for the
 * answer to the call before: staff may lock their phone at any moment, and then nothing more leaves it.
 */
export function handDocketToHost(slip: DocketSlip): Promise<SlipOutcome | SlipWaits> {
  return new Promise((onDone) => {
    const { bytes, until = now() + docketPatience } = slip
    onTheirWay.add({ ...slip, bytes: inBase64(bytes), until, onDone })
    void handOverDockets()
  })
}

async function handOverDockets(): Promise<void> {
  const own = ++latest
  // The others of the same print come in this turn.
  await wait(0)
  let limit = answersWithin.atFirst
  let hasAnswered = false
  for (let most = mostLetters.atFirst; own === latest && onTheirWay.size; most = mostLetters.afterwards) {
    let letters = 0
    const together = [...onTheirWay].filter(({ bytes }, place) => (letters += bytes.length) <= most || !place)
    // On a line that was cut a call hangs, also once it is back. It may take long only where the host has just answered.
    const time = hasAnswered ? longer(limit, letters / weakLine) : limit
    let states: readonly (SlipOutcome | SlipWaits | null)[]
    try {
      states = await callHost('printDockets', { dockets: together.map(asItStands) }, time)
      limit = answersWithin.atFirst
      hasAnswered = true
    } catch (cause) {
      await wait(limit / 4)
      limit = longer(limit)
      hasAnswered = await lineIsOpen(limit)
      states = together.map(({ isCalledOff }) => (isRefusal(cause) || isCalledOff?.() ? notTaken : null))
    }
    for (const [place, handing] of together.entries()) {
      const state = states[place]
      if (state && onTheirWay.delete(handing)) handing.onDone(state)
    }
  }
}

const asItStands = ({ id, address, bytes, docket, isTold, until }: Handing) => ({
  id,
  address,
  bytes,
  docket: { ...docket, isTold: isTold?.() },
  until: byHostTime(until),
})

/** The host has answered, and will say the same next time. */
const isRefusal = (cause: unknown) => (cause as HostError).code !== 'host-away'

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
      state = await callHost('slipOutcome', { id }, answersWithin.atFirst)
      lastHeard = Date.now()
    } catch {
      if (Date.now() - lastHeard > hostRestart) return { printed: false, trouble: 'host' }
    }
  }
  return state
}

/** What any device can ask about the dockets that the host has. */
export const dockets = {
  /** Null without an answer. */
  lost: (): Promise<LostDocket[] | null> => callHost('lostDockets', null, answersWithin.atFirst).catch(() => null),
  printAgain: (id: string) => untilAnswered(() => callHost('printAgain', { id })),
  strikeOff: (id: string, docket?: DocketTag) => untilAnswered(() => callHost('strikeOff', { id, docket })),
  callOff: (ids: readonly string[]) => untilAnswered(() => callHost('callOff', { ids })),
  moveCounter: (counterId: string, address: string) =>
    untilAnswered(() => callHost('moveCounter', { counterId, address })),
}

async function untilAnswered(call: () => Promise<unknown>): Promise<void> {
  for (;;) {
    try {
      return void (await call())
    } catch (cause) {
      if (isRefusal(cause)) return
    }
    await wait(askAgainAfter.waiting)
  }
}

/** What keeps the printer at an address from printing now. */
export const troubleOfPrinter = (address: string): Promise<PrinterTrouble | null> =>
  callHost('printerTrouble', { address }, tellsWithin).catch(() => 'host')

/** Whether the printer at a network or Bluetooth address would take a slip now. Fails when the host can't tell. */
export const connectToPrinter = (address: string): Promise<boolean> =>
  callHost('isPrinterReachable', { address }, tellsWithin)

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
