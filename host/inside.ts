import type { Settings } from '../src/common/config'
import type { AppFiles } from './appFiles'
import type { Capabilities } from './capabilities'
import type { Devices } from './devices'
import type { PairingCodes } from './pairingCodes'

/** What the servers of the host share. */
export interface Inside {
  settings: Settings
  capabilities: Capabilities
  devices: Devices
  codes: PairingCodes
  app: AppFiles
  /** Pairs a browser of this machine. It is part of the address that the start prints. */
  launchKey: string
  /** The system was started with `--afresh`: browsers must delete what they kept of the restaurant before. */
  isAfresh: boolean
}
