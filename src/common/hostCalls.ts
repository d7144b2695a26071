/** What a window may ask of its device host: one line for each capability. */
export interface HostCalls {
  ping: { args: { host: string; timeout: number }; reply: boolean }
  /** Whoever isn't answered calls again: a slip keeps its id, and the host prints it once. */
  printSlip: { args: SlipToPrint; reply: SlipOutcome | SlipWaits }
  /** Some at once, in the order in which the kitchen must read of them. */
  printDockets: { args: { dockets: readonly SlipToPrint[] }; reply: (SlipOutcome | SlipWaits)[] }
  /** What became of a slip whose outcome was still open. */
  slipOutcome: { args: { id: string }; reply: SlipOutcome | SlipWaits }
  /** The dockets that are staff's to deal with, whichever device they come from. The oldest first. */
  lostDockets: { args: null; reply: LostDocket[] }
  printAgain: { args: { id: string }; reply: null }
  /** Staff have told the kitchen themselves, or it needn't know any more. The host may never have had the docket. */
  strikeOff: { args: { id: string; docket?: DocketTag }; reply: null }
  /** What the kitchen hasn't read of a deleted order needn't print. `ids` are the order's own and those of its dishes. */
  callOff: { args: { ids: readonly string[] }; reply: null }
  /** Staff have given a kitchen counter another printer: what waits for the counter prints there. */
  moveCounter: { args: { counterId: string; address: string }; reply: null }
  /** What keeps a printer from printing now. */
  printerTrouble: { args: { address: string }; reply: PrinterTrouble | null }
  isPrinterReachable: { args: { address: string }; reply: boolean }
  hasBluetooth: { args: null; reply: boolean }
  /** The version of the app that the host serves; a window may still run an older one. */
  servedVersion: { args: null; reply: string }
}

export interface SlipToPrint {
  id: string
  address: string
  /** In base64. */
  bytes: string
  /** By the host's clock. After that a bill or a drawer is forgotten, and a docket left to staff. */
  until?: number
  docket?: DocketTag
  /** Staff try the printer out: another model may stand there by now. */
  isTest?: boolean
}

export type SlipOutcome = { printed: true } | { printed: false; trouble: PrinterTrouble }

/** The slip is printing, stands in line, or waits for a trouble to end. */
export interface SlipWaits {
  waitsFor: PrinterTrouble | null
}

/** `address`: no printer can be there. `host`: the device host wasn't reached. `late`: it came after its time. */
export type PrinterTrouble = 'away' | 'paper' | 'cover' | 'fault' | 'address' | 'host' | 'late'

/** What the printer says itself: it is there, and needs somebody's hands. */
export type ToldTrouble = Extract<PrinterTrouble, 'paper' | 'cover' | 'fault'>

export const isTold = (trouble: PrinterTrouble | null | undefined): trouble is ToldTrouble =>
  trouble === 'paper' || trouble === 'cover' || trouble === 'fault'

/** So many milliseconds after its order, a docket prints no more by itself: the kitchen may have been told in person. */
export const docketPatience = 600_000

/** Makes a slip wait for its printer, and says what it is for. */
export interface DocketTag {
  orderId: string
  /** A void, a table change and a master list have no round and counter, and nothing replaces them. */
  itr?: number
  counterId?: string
  /** Shared by the slips of one print: a counter can have several for a round. */
  printId: string
  /** It takes the place of the dockets that wait for the same order, round and counter. */
  isByHand: boolean
  /** Its dishes may be on paper already: staff or another till have asked for them, or it waited at the server. */
  isAskedFor?: boolean
  /** The kitchen may have been told in person before the host had it. */
  isTold?: boolean
  /** The `order_item_id` of a dish of which it takes units back or asks for more, after an earlier docket. */
  changes?: string
  /** The changes that staff have made to its dishes: whoever has read this knows of them. */
  tells?: readonly string[]
  /** How many it asks for of each of its dishes, or how many come to the one that it changes; less than none are off. */
  units?: readonly number[]
  /** Of a change: how many of the dish were ordered. Its counter may have read that without the host's knowledge. */
  ordered?: number
  /** Of a change: the dish has a docket too, which can't be older than this. In milliseconds. */
  docketSince?: number
  /** The counter whose printer it prints at. */
  printsAt: string
  /** What staff call its order and its counter. */
  order: string
  counter: string
  /** The device that handed it over. */
  device: string
  /** The `order_item_id` of each dish that it asks for. */
  dishes?: readonly string[]
  /** Those of its dishes that were off before it was made, and that it doesn't ask for. */
  gone?: readonly string[]
  /**
   * What any device can make it from anew, see `src/print/lostDockets.ts`. Without it only the device that has handed it
   * over hears that it is lost, and hands it over once more to have it printed.
   */
  source?: { name: string; ask: object }
}

/** Whether a docket changes what the kitchen reads of a dish on the other one. */
export function isChangeOf({ changes, printsAt }: DocketTag, other: DocketTag): boolean {
  if (changes === undefined || printsAt !== other.printsAt) return false
  return changes === other.changes || (other.dishes?.includes(changes) ?? false)
}

export interface LostDocket extends DocketTag {
  id: string
  source: NonNullable<DocketTag['source']>
  trouble: PrinterTrouble
  /** In milliseconds. */
  lostFor: number
}
