import { escpos } from '../../src/common/escpos'
import type { PrinterTrouble } from '../../src/common/hostCalls'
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
  /** So many slips in a row may find it silent before it is taken for a mute one, which is believed; 0 for that. */
  silencesLeft?: number
  /** It has told before that a slip is finished. */
  confirms?: boolean
  /** What was wrong when it was last heard. */
  trouble?: PrinterTrouble | null
  /** Half a slip may hang out of it. */
  isTorn?: boolean
}

const silences = 3

const isRealTimeStatus = (byte: number) => (byte & 0x93) === 0x12
const isCleared = (byte: number) => byte === 0x37
const isDone = (byte: number) => (byte & 0x90) === 0

/**
 * What keeps the printer from printing now. A mute one is not asked, or each of its slips would wait in vain. Only a
 * new slip counts towards taking it for mute: checks and retries come too often for that.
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
  // What is still waiting in the printer must not come out after the slip was reported as lost.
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
