import type { SlipOutcome } from '../../src/common/hostCalls'
import { escpos } from '../../src/print/escpos/commands'
import type { Connection } from './connection'

/** How long each wait may take, in milliseconds; tests shorten them. */
export const patience = {
  /** Printers that understand status requests answer within a few milliseconds. */
  status: 400,
  /** A printer that has answered before is busy rather than mute. */
  busyStatus: 3000,
  poll: 500,
  /** Some printers tell their troubles but never that a slip is finished. */
  unconfirmed: 3000,
  /** Staff get this long to close a lid or put in a new roll before the slip is given up. */
  trouble: 20_000,
  /** A long bill with pictures on a slow printer. */
  printing: 60_000,
}

/** What earlier slips have taught about a printer. */
export interface Manners {
  /** So many slips in a row may find it silent before it is taken for a mute one; 0 for a mute one, which is believed. */
  silencesLeft?: number
  /** It has told before that a slip is finished. */
  confirms?: boolean
}

const SILENCES = 3

const isRealTimeStatus = (byte: number) => (byte & 0x93) === 0x12
const isCleared = (byte: number) => byte === 0x37
const isDone = (byte: number) => (byte & 0x90) === 0

/** Sends one slip and tells whether it is on paper. */
export async function printSlip(connection: Connection, bytes: Uint8Array, manners: Manners): Promise<SlipOutcome> {
  const trouble = await troubleBefore(connection, manners)
  if (trouble) return failed(trouble)
  await connection.write(bytes)
  await connection.write(escpos.askWhenDone)
  return waitUntilPrinted(connection, manners)
}

/** A mute printer is not asked, or each of its slips would wait in vain. */
async function troubleBefore(connection: Connection, manners: Manners): Promise<string | null> {
  const { silencesLeft } = manners
  if (silencesLeft === 0) return null
  const trouble = await askTrouble(connection, silencesLeft ? patience.busyStatus : patience.status)
  manners.silencesLeft = trouble === silent ? (silencesLeft ?? 1) - 1 : SILENCES
  return manners.silencesLeft === 0 ? null : trouble
}

async function waitUntilPrinted(connection: Connection, manners: Manners): Promise<SlipOutcome> {
  const start = Date.now()
  let trouble: string | null = null
  let since = start
  for (;;) {
    if ((await connection.answer(isDone, manners.silencesLeft ? patience.poll : patience.status)) !== null) {
      Object.assign(manners, { confirms: true, silencesLeft: SILENCES })
      return { printed: true }
    }
    if (connection.lost) return failed('The printer went away while printing')
    if (!manners.silencesLeft) return { printed: true }

    const before = trouble
    trouble = await askTrouble(connection, patience.busyStatus)
    if (!trouble !== !before) since = Date.now()
    const lasting = Date.now() - since
    if (!trouble && !manners.confirms && lasting > patience.unconfirmed) return { printed: true }
    if ((trouble && lasting > patience.trouble) || Date.now() - start > patience.printing) break
  }
  if (!trouble) manners.confirms = false
  // What is still waiting in the printer must not come out after the slip was reported as lost.
  await connection.write(escpos.clearBuffer)
  await connection.answer(isCleared, patience.status)
  return failed(trouble ?? 'The printer does not finish')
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
