import type { SocketListener, SyncSocket } from '../../../../src/platform/syncSocket'
import { machine } from '../../machine'

export * from '../../../../src/platform/syncSocket'

export const openSyncSocket = (_: string, listener: SocketListener): SyncSocket => machine.connect(listener)
