/*
 * Builds a new Realm over the synced schemas on each call.
 */
import { Realm } from './realm'
import { SyncedSchemas } from './schema'

export async function openRealm(): Promise<Realm> {
  return new Realm('restaurant', SyncedSchemas)
}
