import { escpos } from '../../src/print/escpos/commands'
import type { Connection } from './connection'

/** How long each wait may take, in milliseconds; tests shorten them. */
export const patience = {
  /** Printers that understand status requests answer within a few milliseconds. */
  status: 400,
  /** A printer that has answered before is busy rather than mute. */
  busyStatus: 3000,
  poll: 500,
  /** Staff get this long to close a lid or put in a new roll before the slip is given up. */
  trouble: 20_000,
  /** A long bill with pictures on a slow printer. */
  printing: 60_000,
}

export type Outcome = { printed: true } | { printed: false; error: string }

const isRealTimeStatus = (byte: number) => (byte & 0x93) === 0x12
const isCleared = (byte: number) => byte === 0x37
const isDone = (byte: number) => (byte & 0x90) === 0

/** What is known of a printer from earlier slips. */
export interface Manners {
  answers: boolean
}

/**
 * Sends one slip and tells whether it is on paper. Printers that never answer status requests are believed
 * once they have taken all bytes.
 */
export async function printSlip(connection: Connection, bytes: Uint8Array, manners: Manners): Promise<Outcome> {
  const trouble = await askTrouble(connection, manners)
  if (trouble) return failed(trouble)
  await connection.write(bytes)
  await connection.write(escpos.askWhenDone)
  if (manners.answers) return waitUntilPrinted(connection, manners)
  if ((await connection.answer(isDone, patience.status)) !== null) manners.answers = true
  return { printed: true }
}

async function waitUntilPrinted(connection: Connection, manners: Manners): Promise<Outcome> {
  const start = Date.now()
  let inTroubleSince: number | null = null
  for (;;) {
    if ((await connection.answer(isDone, patience.poll)) !== null) return { printed: true }
    if (connection.lost) return failed('The printer went away while printing')
    const trouble = await askTrouble(connection, manners)
    inTroubleSince = trouble ? (inTroubleSince ?? Date.now()) : null
    const stuck = inTroubleSince !== null && Date.now() - inTroubleSince > patience.trouble
    if (stuck || Date.now() - start > patience.printing) {
      // What is still waiting in the printer must not come out after the slip was reported as lost.
      await connection.write(escpos.clearBuffer)
      await connection.answer(isCleared, patience.status)
      return failed(trouble ?? 'The printer does not finish')
    }
  }
}

async function askTrouble(connection: Connection, manners: Manners): Promise<string | null> {
  await connection.write(escpos.askStatus(2))
  const cause = await connection.answer(isRealTimeStatus, manners.answers ? patience.busyStatus : patience.status)
  if (cause === null) return manners.answers ? 'The printer does not answer' : null
  manners.answers = true
  return offlineCauses.find(({ bit }) => cause & bit)?.text ?? null
}

const offlineCauses = [
  { bit: 0x04, text: 'The cover is open' },
  { bit: 0x20, text: 'Out of paper' },
  { bit: 0x40, text: 'The printer reports an error' },
]

function failed(error: string): Outcome {
  return { printed: false, error }
}
