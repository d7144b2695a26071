import { randomInt } from 'node:crypto'
import type { Pool } from 'pg'
import { nextDeviceCode } from '../../src/common/deviceCode'
import { restaurant_device } from '../../src/database/schema'
import { writeAsServer, type Editor } from '../sync'
import { Records } from './records'

/** The till of the sample restaurant; its code begins the order numbers. */
export const till = { uid: 'sample-till', udc: '1' }

export function addTill(records: Records, restaurant_id: string, at: number, udc = till.udc): void {
  records.add(restaurant_device, at, {
    uid: till.uid,
    udc,
    restaurant_id,
    platform: 'android',
    platform_version: '33',
    app_version: '1.0.0',
    device_brand: 'Sample',
    device_model: 'Counter till',
    last_active_time: at,
    created_at: new Date(at * 1000).toISOString(),
  })
}

const recordsOfTill = (edit: Editor) => edit.objects(restaurant_device, { uid: till.uid })

/** All codes that the till has had, the latest last. */
export const codesOfTill = (edit: Editor) => recordsOfTill(edit).map(({ udc }) => udc!)

/** When it got its latest code. If that was after a restore, the evening is at the devices and comes back from them. */
export const lastRenewal = (edit: Editor) => recordsOfTill(edit).at(-1)?.last_active_time ?? 0

/**
 * An old copy of the data was put back, and since it was made orders and devices may have got numbers and codes. The till
 * goes on under a code that is beyond those, and so do new devices. By chance: the same copy may be put back twice.
 */
export const renewTill = (pool: Pool, restaurant_id: string): Promise<void> =>
  writeAsServer(pool, restaurant_id, (edit) => {
    const records = new Records()
    const code = nextDeviceCode(edit.objects(restaurant_device), randomInt(36, 360))
    addTill(records, restaurant_id, Math.floor(Date.now() / 1000), code)
    records.createIn(edit)
  })
