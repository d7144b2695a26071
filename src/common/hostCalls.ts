/** What a window may ask of its device host: one line for each capability. */
export interface HostCalls {
  ping: { args: { host: string; timeout: number }; reply: boolean }
  /** `bytes` in base64. A slip keeps its id: handed over again, it is not printed again. */
  printSlip: {
    args: { id: string; address: string; bytes: string; docket?: DocketTag }
    reply: SlipOutcome | SlipWaits
  }
  /** What became of a slip whose outcome was still open. */
  slipOutcome: { args: { id: string }; reply: SlipOutcome | SlipWaits }
  isPrinterReachable: { args: { address: string }; reply: boolean }
  hasBluetooth: { args: null; reply: boolean }
  /** The version of the app that the host serves; a window may still run an older one. */
  servedVersion: { args: null; reply: string }
}

/** `replaced`: the same docket was printed by hand while this one waited. */
export type SlipOutcome = { printed: true } | { printed: false; trouble: PrinterTrouble | 'replaced' }

/** The slip is printing, stands in line, or waits for a trouble to end. */
export interface SlipWaits {
  waitsFor: PrinterTrouble | null
}

/** `address`: no printer can be there. `host`: the device host is away, or was started again. */
export type PrinterTrouble = 'away' | 'paper' | 'cover' | 'fault' | 'address' | 'host'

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
}
