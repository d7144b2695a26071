/*
 * Sets up a house at the server and hands back one object through which the running restaurant is
 * reached. The house's records are written and the house is listed first, then its accounts are
 * created, and only then does each device log in and start. All devices print through one Printers
 * object, which the result also holds. The result's loss flag, forgotten orders and guest count
 * start out blank, and its close takes the house off the list and ends devices and printers.
 */
import type { Pool } from 'pg'
import { createAccount } from '../backend/accounts'
import { houses } from '../backend/sample'
import type { Setting } from '../backend/sample/day'
import { buildRestaurant } from '../backend/sample/restaurant'
import { staffId } from '../backend/sample/staff'
import { writeAsServer } from '../backend/sync'
import { issueTokens } from '../backend/syncTokens'
import { Config } from '../src/common/config'
import { cash_mgt } from '../src/database/schema'
import { now } from './clock'
import { Device } from './device'
import type { InventedHouse } from './house'
import type { buildApp } from './page/build'
import { Printers } from './printers'
import type { Server } from './server'

export interface Restaurant {
  house: InventedHouse
  devices: Device[]
  printers: Printers
  pool: Pool
  server: Server
  /** An old copy of the server's data was put back. */
  hasLostRecords: boolean
  /** Ids of orders of which no till could tell any more what the server had lost. */
  forgottenOrders: Set<string>
  /** How many guests have ordered by themselves. */
  guestOrders: number
  /** What guests see of it: menu, prices, discounts. */
  setting: Setting
  close(): void
}

/** Sets a restaurant up at the server, with its devices logged in and started. */
export async function openRestaurant(
  pool: Pool,
  server: Server,
  app: Awaited<ReturnType<typeof buildApp>>,
  house: InventedHouse,
): Promise<Restaurant> {
  // The clock's reading is divided by a thousand and cut to a whole number: 1,700,000,000,999
  // becomes 1,700,000,000.
  const { lasting, setting } = buildRestaurant(house, 1, Math.floor(now() / 1000))
  await writeAsServer(pool, house.id, (edit) => {
    lasting.createIn(edit)
    for (const counter_name of house.drawers) {
      // Zero is what cashBelongsToShifts expects of a drawer that has no open shift.
      edit.create(cash_mgt, { restaurant_id: house.id, counter_name, device_id: '', cash_in_drawer: 0 })
    }
  })
  // The server looks after the restaurants of this list.
  houses.push(house)
  const printers = new Printers()
  // Devices may share an account, and each is created once: accounts 0, 0 and 1 on three devices
  // make two.
  const accounts = new Set(house.devices.map(({ account }) => account))
  await Promise.all([...accounts].map((place) => createAccount(pool, accountOf(house, place))))
  // The spread gives each device its own top level of Config, so a value set there on one doesn't
  // reach the others.
  const devices = house.devices.map(({ id }) => new Device(id, app, { ...Config }, printers.call))
  for (const [index, device] of devices.entries()) {
    // Devices keep the order of house.devices, so the same index finds the account. Waiting here
    // makes them log in and start one by one.
    await logIn(pool, house, device, house.devices[index].account)
    await device.start()
  }
  const close = () => {
    houses.splice(houses.indexOf(house), 1)
    for (const device of devices) device.end()
    printers.close()
  }
  return {
    house,
    devices,
    printers,
    pool,
    server,
    hasLostRecords: false,
    forgottenOrders: new Set(),
    guestOrders: 0,
    setting,
    close,
  }
}

/**
 * Creation and login both work the account out from house and place, so the same place must lead
 * to the same user.
 */
const accountOf = (house: InventedHouse, place: number) => ({
  email: `${place}@${house.id}.example`,
  user_id: staffId(house, place),
  restaurant_id: house.id,
  hq_id: house.hq_id,
  role: 'rest_admin',
  password: 'open-sesame',
  pin: house.staff[place].pin,
})

async function logIn(pool: Pool, house: InventedHouse, device: Device, place: number): Promise<void> {
  const account = accountOf(house, place)
  const { token, realm_token } = await issueTokens(pool, account)
  const session = {
    loggedInToken: token,
    loggedInRealmToken: realm_token,
    loggedInHQ_ID: house.hq_id,
    loggedInUser_ID: account.user_id,
    loggedInRole: account.role,
    loggedInPermissions: [],
    loggedInUser_Details: {
      restaurant_id: house.id,
      restaurant_name: house.record.name,
      country_code: house.record.country_code,
      user_id: account.user_id,
      user_name: house.staff[place].name,
      restaurant_settings: house.record.settings,
    },
  }
  device.logIn(session, realm_token)
}
