import { setTimeout as delay } from 'node:timers/promises'
import type { SlipOutcome } from '../../src/common/hostCalls'
import { escpos } from '../../src/common/escpos'
import type { Connection } from './connection'

/** How long each wait may take, in milliseconds; tests shorten them. */
export const patience = {
  /** Printers that understand status requests answer within a few milliseconds, unless they are busy. */
  firstStatus: 1500,
  /** A printer that has answered before is busy rather than mute. */
  busyStatus: 3000,
  /** Even a printer taken for mute may say that it is done. */
  mute: 400,
  poll: 500,
  /** Some printers tell their troubles but never that a slip is finished. */
  unconfirmed: 3000,
  /** Staff get this long to close a lid or put in a new roll before slips are given up. */
  trouble: 20_000,
  /** A long bill with pictures on a slow printer. */
  printing: 60_000,
}

/** What earlier slips have taught about a printer. */
export interface Manners {
  /** So many slips in a row may find it silent before it is taken for a mute one, which is believed; 0 for that. */
  silencesLeft?: number
  /** It has told before that a slip is finished. */
  confirms?: boolean
  inTroubleSince?: number
}

const silences = 3

const isRealTimeStatus = (byte: number) => (byte & 0x93) === 0x12
const isCleared = (byte: number) => byte === 0x37
const isDone = (byte: number) => (byte & 0x90) === 0

/** Sends one slip and tells whether it is on paper. */
export async function printSlip(connection: Connection, bytes: Uint8Array, manners: Manners): Promise<SlipOutcome> {
  const trouble = await waitUntilReady(connection, manners)
  if (trouble) return failed(trouble)
  await connection.write(bytes)
  await connection.write(escpos.askWhenDone)
  return waitUntilPrinted(connection, manners)
}

/** Gives the trouble that did not end in time. A mute printer is not asked, or each of its slips would wait in vain. */
async function waitUntilReady(connection: Connection, manners: Manners): Promise<string | null> {
  for (;;) {
    const { silencesLeft } = manners
    if (silencesLeft === 0) return null
    const trouble = await askTrouble(connection, silencesLeft ? patience.busyStatus : patience.firstStatus)
    manners.silencesLeft = trouble === silent ? (silencesLeft ?? 1) - 1 : silences
    if (trouble === silent) return manners.silencesLeft === 0 ? null : silent
    if (isHopeless(trouble, manners) || !trouble) return trouble
    await delay(patience.poll)
  }
}

async function waitUntilPrinted(connection: Connection, manners: Manners): Promise<SlipOutcome> {
  const start = Date.now()
  let fineSince = start
  let trouble: string | null = null
  do {
    if ((await connection.answer(isDone, manners.silencesLeft ? patience.poll : patience.mute)) !== null) {
      Object.assign(manners, { confirms: true, silencesLeft: silences, inTroubleSince: undefined })
      return { printed: true }
    }
    if (connection.lost) return failed('The printer went away while printing')
    if (!manners.silencesLeft) return { printed: true }

    trouble = await askTrouble(connection, patience.busyStatus)
    if (trouble) fineSince = Date.now()
    if (!manners.confirms && Date.now() - fineSince > patience.unconfirmed) return { printed: true }
  } while (!isHopeless(trouble, manners) && Date.now() - start < patience.printing)

  if (!trouble) manners.confirms = false
  // What is still waiting in the printer must not come out after the slip was reported as lost.
  await connection.write(escpos.clearBuffer)
  await connection.answer(isCleared, patience.poll)
  return failed(trouble ?? 'The printer does not finish')
}

/** Slips wait for a new roll of paper together: once staff have had their time, the next ones fail at once. */
function isHopeless(trouble: string | null, manners: Manners): boolean {
  const since = trouble ? (manners.inTroubleSince ?? Date.now()) : undefined
  manners.inTroubleSince = since
  return since !== undefined && Date.now() - since > patience.trouble
}

const silent = 'The printer does not answer'

async function askTrouble(connection: Connection, limit: number): Promise<string | null> {
  await connection.write(escpos.askStatus(2))
  const cause = await connection.answer(isRealTimeStatus, limit)
  return cause === null ? silent : (offlineCauses.find(({ bit }) => cause & bit)?.text ?? null)
}

const offlineCauses = [
  { bit: 0x04, text: 'The cover is open' },
  { bit: 0x20, text: 'Out of paper' },
  { bit: 0x40, text: 'The printer reports an error' },
]

function failed(error: string): SlipOutcome {
  return { printed: false, error }
}
