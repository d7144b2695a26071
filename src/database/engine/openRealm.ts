import { now } from '../../common/clock'
import { afterPaint } from '../../platform/afterPaint'
import type { RecordFile } from '../../platform/recordFiles'
import type { SocketListener, SyncSocket } from '../../platform/syncSocket'
import type { RecordType } from '../schema/kinds'
import { newObjectId } from '../schema/objectId'
import { Disk, type Notes } from './disk'
import { Realm, tolerant, type Backing } from './realm'
import { Replica } from './replica'
import type { Settle } from './settle'
import { SyncLink, type SyncEvents } from './sync/link'
import { ServerClock } from './sync/serverClock'

export interface RealmConfiguration {
  path: string
  schema: readonly RecordType[]
  /** The log-in that the server knows this device by. */
  token: string
  settle: Settle
  /** `realm` is the database that is being opened. */
  events(realm: Realm): SyncEvents
  openFile(path: string): Promise<RecordFile>
  openSocket(listener: SocketListener): SyncSocket
}

const newNotes = (): Notes => ({
  device: newObjectId(now()),
  cursor: null,
  isFilled: false,
  held: {},
  conditions: {},
  clockOffset: 0,
  heardAt: 0,
})

/** Opens the device's copy of the database as it is on the disk. The server's news come with the first subscription. */
export async function openRealm(configuration: RealmConfiguration): Promise<Realm> {
  const { path, schema, token, settle, openFile, openSocket } = configuration
  const disk = new Disk(await openFile(path), schema, (error) => events.onDiskFailure(error))
  const kept = await disk.load(tolerant)
  const notes = kept.notes ?? newNotes()
  const clock = new ServerClock(kept.notes)

  const replica = new Replica(schema, tolerant)
  replica.restore(kept.records, kept.units)
  replica.seen = notes.cursor
  const backing: Backing = {
    keep(unit, debts, { canWait }) {
      const kept = disk.keepUnit(unit, debts, canWait ? afterPaint() : undefined)
      if (unit) link.sendOnceKept(unit, kept)
      return kept
    },
    strikeOff: (debt) => disk.strikeOff(debt),
    isInTouch: () => link.isFollowing,
    subscribe: (subscriptions) => link.subscribe(subscriptions),
    close() {
      link.close()
      disk.close()
    },
  }
  const realm = new Realm(path, schema, replica, backing, kept.debts)
  const events = configuration.events(realm)
  const link = new SyncLink({ realm, replica, disk, notes, clock, token, settle, events, open: openSocket })
  // The server knows a write by the name of this copy. With another name it would count a second time.
  if (!kept.notes) await disk.keepNews([], [], notes, replica)
  return realm
}
