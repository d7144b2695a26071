import { escpos } from '../../src/common/escpos'
import { docketPatience, type PrinterTrouble } from '../../src/common/hostCalls'
import type { Connection } from './connection'
import type { Manners } from './manners'

/** How long each wait may take, in milliseconds; tests shorten them. */
export const patience = {
  /**
   * Printers that understand status requests answer within a few milliseconds. One that has answered before is busy or
   * just switched on when it is silent, so it gets longer; one that never has is asked in passing.
   */
  status: { yes: 5000, perhaps: 1500, no: 200 },
  poll: 500,
  /**
   * So long without trouble after its last byte, a slip counts as printed by a printer that never says so: one that at
   * least tells its troubles, one that tells nothing, and one that is new and may only be starting up.
   */
  unconfirmed: { tellsTroubles: 3000, tellsNothing: 0, isNew: 10_000 },
  /** Staff get this long to close a lid or put in a new roll before a bill that has begun is broken off. */
  trouble: 20_000,
  /** A long bill with pictures on a slow printer, which may hear no request before it has taken all of it. */
  printing: 60_000,
  /** A kitchen docket waits this long for its printer, and tries again at the distance below. */
  docket: docketPatience,
  /** So long a void waits for the docket of its dish. A line that was cut is mostly back by then. */
  dish: 60_000,
  retry: 2000,
}

/**
 * What keeps a printer from printing that has nothing else to do. Where one that told its troubles is silent by now,
 * another model may have taken its address, one that only confirms its slips.
 */
export async function greet(connection: Connection, manners: Manners): Promise<PrinterTrouble | null> {
  if (manners.isTorn) await connection.write(escpos.endOfSizes)
  const trouble = await troubleOf(connection, manners)
  if (trouble !== 'away') return trouble
  await connection.write(escpos.askWhenDone)
  if ((await connection.answer('done', patience.status.perhaps)) === null) return 'away'
  manners.forget()
  manners.hasAnswered('done')
  return null
}

/** What keeps the printer from printing now. Silence is a trouble only of printers that have answered before. */
async function troubleOf(connection: Connection, manners: Manners): Promise<PrinterTrouble | null> {
  await connection.write(escpos.askStatus(2))
  const cause = await connection.answer('status', patience.status[manners.answers('status')])
  if (cause !== null) {
    manners.hasAnswered('status')
    return offlineCauses.find(({ bit }) => cause & bit)?.trouble ?? null
  }
  if (manners.answers('status') === 'yes') return 'away'
  return connection.isPaused ? 'fault' : null
}

/**
 * Sends one slip to a printer that is ready, and gives the trouble that kept it from getting on paper whole. While a
 * trouble lasts, `goesOnWaiting` is asked again and again.
 */
export async function printSlip(
  connection: Connection,
  bytes: Uint8Array,
  manners: Manners,
  goesOnWaiting: (milliseconds: number) => boolean,
) {
  if (manners.isTorn) await connection.write([...escpos.endOfPicture, ...escpos.initialize, ...escpos.cut])
  manners.isTorn = true
  await connection.write(bytes)
  connection.forget('done')
  await connection.write(escpos.askWhenDone)
  const trouble = await waitUntilPrinted(connection, manners, goesOnWaiting)
  if (!trouble) manners.hasPrinted()
  return trouble
}

async function waitUntilPrinted(
  connection: Connection,
  manners: Manners,
  goesOnWaiting: (milliseconds: number) => boolean,
): Promise<PrinterTrouble | null> {
  const start = Date.now()
  let fineAt = start
  let troubledAt = start
  do {
    const limit = manners.answers('done') === 'no' ? patience.status.no : patience.poll
    if ((await connection.answer('done', limit)) !== null) {
      manners.hasAnswered('done')
      return null
    }
    if (connection.lost) return 'away'

    manners.trouble = await troubleOf(connection, manners)
    // One that only ever says "done" says nothing while it is out of paper.
    const isOverdue = manners.answers('status') !== 'yes' && Date.now() - start > patience.printing
    if (isOverdue) manners.trouble ??= 'fault'
    if (manners.trouble) troubledAt = Date.now()
    else fineAt = Date.now()
    if (!manners.trouble && Date.now() - troubledAt >= timeToBelieve(manners)) return null
  } while (manners.trouble ? goesOnWaiting(Date.now() - fineAt) : Date.now() - troubledAt < patience.printing)

  // The slip is about to be reported as not printed, so the rest of it must not come out of the printer later.
  await connection.write(escpos.clearBuffer)
  await connection.answer('cleared', patience.poll)
  return manners.trouble ?? 'fault'
}

/** How long a slip must have gone without trouble to count as printed although the printer hasn't said so. */
function timeToBelieve(manners: Manners): number {
  const { tellsTroubles, tellsNothing, isNew } = patience.unconfirmed
  if (manners.answers('done') !== 'no') return manners.answers('done') === 'yes' ? Infinity : isNew
  return manners.answers('status') === 'yes' ? tellsTroubles : tellsNothing
}

const offlineCauses = [
  { bit: 0x04, trouble: 'cover' },
  { bit: 0x20, trouble: 'paper' },
  { bit: 0x40, trouble: 'fault' },
] as const
