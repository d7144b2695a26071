import type { Settings } from '../src/common/config'
import type { AppFiles } from './appFiles'
import type { Capabilities } from './capabilities'
import type { Devices } from './devices'
import type { PairingCodes } from './pairingCodes'

/** What lies behind the host's doors. */
export interface Inside {
  settings: Settings
  capabilities: Capabilities
  devices: Devices
  codes: PairingCodes
  app: AppFiles
  /** Lets the browsers of this machine in: it stands in the address that the start prints. */
  launchKey: string
  /** The system has just begun afresh: what a browser kept of the one before goes too. */
  isAfresh: boolean
}
