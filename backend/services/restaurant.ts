/*
 * Answers four HTTP calls made for a logged-in account: selected restaurant fields, device
 * registration, printer names and the upload of a device's leftover data. Each handler takes the
 * restaurant from the account, not from the path or body. Restaurant data is read and written
 * through the sync layer, while uploaded files go straight into the table that `backupTables`
 * creates. An upload passes the room check, is stored, and only then is its content taken in.
 */
import type { Pool } from 'pg'
import { nextDeviceCode } from '../../src/common/deviceCode'
import { kitchen_counter, rd, restaurant_device } from '../../src/database/schema'
import { done, refused, type Route } from '../router'
import { readAsServer, takeInBackup, writeAsServer } from '../sync'

export const backupTables = `
  create table if not exists device_backups (
    id bigint generated always as identity primary key,
    restaurant_id text not null,
    email text not null,
    file_name text not null,
    received_at timestamptz not null default now(),
    content bytea not null
  );`

export const routes: Route[] = [
  {
    method: 'POST',
    path: 'api/restaurant/details',
    async handle({ account, body, pool }) {
      const [restaurant] = await readAsServer(pool, account.restaurant_id, rd)
      // Only fields with a truthy value in `fields` are returned, so `{ name: 1, printer: 0 }`
      // yields just `name`, and a missing `fields` yields an empty object.
      const wanted = new Map(Object.entries(body.fields ?? {}))
      return done({ data: Object.fromEntries(Object.entries(restaurant).filter(([field]) => wanted.get(field))) })
    },
  },
  {
    // A device in web mode has no database, so the server registers it.
    method: 'POST',
    path: 'api/restaurant/device',
    async handle({ account, body, pool }) {
      const text = (field: string) => String(body[field] ?? '')
      if (!text('uid')) return refused('The device has no id')
      const now = Date.now()
      const known = {
        platform: text('platform'),
        platform_version: text('platform_version'),
        app_version: text('app_version'),
        device_brand: text('device_brand'),
        device_model: text('device_model'),
        last_active_time: Math.floor(now / 1000),
      }
      await writeAsServer(pool, account.restaurant_id, (edit) => {
        const devices = edit.objects(restaurant_device, { restaurant_id: account.restaurant_id })
        const device = devices.find(({ uid }) => uid === text('uid'))
        // A device that registers again keeps its `uid`, `udc` and `created_at`. The rest is
        // overwritten, with an empty string for whatever the body leaves out.
        if (device) return void Object.assign(device, known)
        edit.create(restaurant_device, {
          ...known,
          uid: text('uid'),
          udc: nextDeviceCode(devices),
          restaurant_id: account.restaurant_id,
          created_at: new Date(now).toISOString(),
        })
      })
      return done()
    },
  },
  {
    method: 'GET',
    path: 'api/restaurant/active-printers/:restaurant_id',
    async handle({ account, pool }) {
      const [restaurant] = await readAsServer(pool, account.restaurant_id, rd)
      const counters = await readAsServer(pool, account.restaurant_id, kitchen_counter, { status: [1, 6] })
      return done({
        data: {
          master: restaurant.printer,
          eod_printer: restaurant.settings?.reports?.eod_printer,
          ...Object.fromEntries(counters.map((counter) => [counter.kitchen_counter_id, counter.printer_name])),
        },
      })
    },
  },
  {
    // What a device could not bring into sync. It deletes its copy once we say that we have it.
    method: 'POST',
    path: 'api/restaurant/upload-offline',
    limit: 250_000_000,
    async handle({ account, body, pool }) {
      const { file } = body
      if (!(file instanceof File) || file.size === 0) return refused('There is no file in the upload')
      if (!(await hasRoomFor(pool, account.restaurant_id, file))) return refused('There is no room for this file', 413)
      // The raw file is stored before anything parses it, because the device deletes its copy
      // after a success. That is also why a failure below is only logged and the answer is still
      // `done`.
      await pool.query(
        'insert into device_backups (restaurant_id, email, file_name, content) values ($1, $2, $3, $4)',
        [account.restaurant_id, account.email, file.name, Buffer.from(await file.arrayBuffer())],
      )
      await takeInBackup(pool, account, await file.text()).catch((error: Error) =>
        console.error(`${file.name} is kept, but what is in it was not taken in:`, error),
      )
      return done()
    },
  },
]

/**
 * In bytes, over all kept files of a restaurant: with 800,000,000 stored, a file of 200,000,000
 * still fits, and one byte more is refused.
 */
const roomPerRestaurant = 1e9

/** Files are kept for a month. A device whose file is refused keeps it itself. */
async function hasRoomFor(pool: Pool, restaurantId: string, { size }: File): Promise<boolean> {
  // Clears old files of all restaurants, before the sum, so that expired ones take up no room.
  await pool.query(`delete from device_backups where received_at < now() - interval '30 days'`)
  const { rows } = await pool.query(
    'select coalesce(sum(length(content)), 0) as used from device_backups where restaurant_id = $1',
    [restaurantId],
  )
  // `pg` returns this sum as a string, and without `Number` the `+` would join digits instead of
  // adding.
  return Number(rows[0].used) + size <= roomPerRestaurant
}
