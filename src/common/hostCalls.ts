/** What a window may ask of its device host: one line for each capability. */
export interface HostCalls {
  ping: { args: { host: string; timeout: number }; reply: boolean }
  /** `bytes` in base64. A slip keeps its id: handed over again, it is not printed again. */
  printSlip: { args: { id: string; address: string; bytes: string }; reply: SlipOutcome | null }
  /** What became of a slip whose outcome was still open. */
  slipOutcome: { args: { id: string }; reply: SlipOutcome | null }
  isPrinterReachable: { args: { address: string }; reply: boolean }
  hasBluetooth: { args: null; reply: boolean }
  /** The version of the app that the host serves; a window may still run an older one. */
  servedVersion: { args: null; reply: string }
}

/** In its place comes null while the slip waits or prints. */
export type SlipOutcome = { printed: true } | { printed: false; error: string }
