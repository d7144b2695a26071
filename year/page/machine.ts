import type { Settings } from '../../src/common/config'
import type { HostCalls } from '../../src/common/hostCalls'
import type { SocketListener, SyncSocket } from '../../src/platform/syncSocket'

/** What a page finds on its device. The disk outlives the page; all else ends with it. */
export interface Machine {
  id: string
  settings: Settings
  disk: {
    plain: Map<string, string>
    secret: Map<string, string>
    files: Map<string, Map<string, string>>
  }
  /** A page that has ended writes nothing more. */
  isOn(): boolean
  connect(listener: SocketListener): SyncSocket
  /** The clock by which the host judges what comes too late. */
  hostTime(): number
  callHost<N extends keyof HostCalls>(name: N, args: HostCalls[N]['args']): Promise<HostCalls[N]['reply']>
  /** Fails while the device has no network. */
  throughHost(url: string): string
  /** Whether the line breaks between a question to the server and its answer. */
  losesAnswer(): boolean
  /** What staff read in toasts, alerts and notices that stay. */
  tell(text: string): void
  /** A failure that only developers hear of. */
  report(error: unknown): void
}

/** Each page's code runs inside a function of its own, whose parameter this is. */
declare const machineOfPage: Machine
export const machine = machineOfPage
