import { escpos } from '../../src/common/escpos'
import type { PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'

/** How long each wait may take, in milliseconds; tests shorten them. */
export const patience = {
  /** Printers that understand status requests answer within a few milliseconds, unless they are busy. */
  firstStatus: 1500,
  /** A printer that has answered before is busy when it is silent, so it gets longer. */
  busyStatus: 3000,
  /** A printer that answers no status request may still say that it has finished a slip. */
  mute: 400,
  poll: 500,
  /** Some printers tell their troubles but never that a slip is finished. */
  unconfirmed: 3000,
  /** Staff get this long to close a lid or put in a new roll before a slip that has begun is broken off. */
  trouble: 20_000,
  /** A long bill with pictures on a slow printer. */
  printing: 60_000,
  /** A kitchen docket waits this long for its printer, and tries again at the distance below. */
  docket: 600_000,
  retry: 2000,
}

/** What earlier slips and checks have taught about a printer. */
export interface Manners {
  /**
   * After so many more silent slips the printer is taken for one that never answers. 0 means that it is: its slips then
   * count as printed once they are sent.
   */
  silencesLeft?: number
  /** This printer tells when a slip is finished. */
  confirms?: boolean
  /** What was wrong when it was last heard. */
  trouble?: PrinterTrouble | null
  /** The last slip was broken off, and half of it may hang out of the printer. */
  isTorn?: boolean
}

const silences = 3

const isRealTimeStatus = (byte: number) => (byte & 0x93) === 0x12
const isCleared = (byte: number) => byte === 0x37
const isDone = (byte: number) => (byte & 0x90) === 0

/**
 * What keeps the printer from printing now. One that never answers isn't asked, or each of its slips would wait in
 * vain. Only new slips count towards taking it for such a printer: checks and retries come so often that a short
 * silence would do.
 */
export async function troubleOf(connection: Connection, manners: Manners, isNewSlip: boolean) {
  const { silencesLeft } = manners
  if (silencesLeft === 0) return null
  const trouble = await askTrouble(connection, silencesLeft ? patience.busyStatus : patience.firstStatus)
  if (trouble !== 'away') manners.silencesLeft = silences
  else manners.silencesLeft = silencesLeft ? silencesLeft - Number(isNewSlip) : 0
  return manners.silencesLeft === 0 ? null : trouble
}

/** Sends one slip to a printer that is ready, and gives the trouble that kept it from getting on paper whole. */
export async function printSlip(connection: Connection, bytes: Uint8Array, manners: Manners) {
  if (manners.isTorn) await connection.write([...escpos.initialize, ...escpos.cut])
  manners.isTorn = true
  await connection.write(bytes)
  await connection.write(escpos.askWhenDone)
  const trouble = await waitUntilPrinted(connection, manners)
  manners.isTorn = trouble !== null
  return trouble
}

async function waitUntilPrinted(connection: Connection, manners: Manners): Promise<PrinterTrouble | null> {
  const start = Date.now()
  let fineAt = start
  let troubledAt = start
  do {
    if ((await connection.answer(isDone, manners.silencesLeft ? patience.poll : patience.mute)) !== null) {
      Object.assign(manners, { confirms: true, silencesLeft: silences })
      return null
    }
    if (connection.lost) return 'away'
    if (!manners.silencesLeft) return null

    manners.trouble = await askTrouble(connection, patience.busyStatus)
    if (manners.trouble) troubledAt = Date.now()
    else fineAt = Date.now()
    if (!manners.confirms && Date.now() - troubledAt > patience.unconfirmed) return null
  } while (Date.now() - fineAt < patience.trouble && Date.now() - start < patience.printing)

  if (!manners.trouble) manners.confirms = false
  // The slip is about to be reported as not printed, so the rest of it must not come out of the printer later.
  await connection.write(escpos.clearBuffer)
  await connection.answer(isCleared, patience.poll)
  return manners.trouble ?? 'fault'
}

async function askTrouble(connection: Connection, limit: number): Promise<PrinterTrouble | null> {
  await connection.write(escpos.askStatus(2))
  const cause = await connection.answer(isRealTimeStatus, limit)
  return cause === null ? 'away' : (offlineCauses.find(({ bit }) => cause & bit)?.trouble ?? null)
}

const offlineCauses = [
  { bit: 0x04, trouble: 'cover' },
  { bit: 0x20, trouble: 'paper' },
  { bit: 0x40, trouble: 'fault' },
] as const
