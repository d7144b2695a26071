import type { Chance } from '../../backend/sample/random'
import { releaseScheduledOrders } from '../../backend/services/scheduledOrders'
import { setServerBack } from '../clock'
import type { Device } from '../device'
import type { Restaurant } from '../restaurant'
import { moments } from '../server'
import { copyOrPutBack } from './backUp'
import { answerForBank } from './bank'
import { forgetPast } from './forget'
import { orderMore, takeGuestOrder } from './guests'
import { changeInOffice } from './office'

type Happening = (restaurant: Restaurant, chance: Chance, device: Device) => unknown

const hour = 3_600_000
const years = 365 * 24 * hour

/** What happens to a restaurant besides its staff's steps, faults above all. */
export const happenings = {
  guest: takeGuestOrder,
  guestRound: orderMore,
  bank: answerForBank,
  office: changeInOffice,
  offline: (_, __, device) => device.setOnline(false),
  online: (_, __, device) => device.setOnline(true),
  /** Its page ends; whoever comes next to it starts it again. */
  end: (_, __, device) => device.end(),
  deaf: (_, __, device) => device.goDeaf(),
  update: (_, __, device) => device.update(),
  serverForgets: forgetPast,
  lostAnswer: (_, __, device) => void (device.losesAnswer = true),
  lostDatabase: (_, __, device) => device.loseDatabase(),
  wrongClock: (_, chance, device) => void (device.skew = chance.pick([-6 * years, -9 * hour, 0, 0, 9 * hour])),
  serverDies: ({ server }, chance) => server.dieAt(chance.pick(moments)),
  databaseDies: ({ server }, chance) => server.loseDatabaseAt(chance.pick(moments)),
  backUp: copyOrPutBack,
  /** The computer of the server comes back with the date of its making. */
  powerCut: () => setServerBack(6 * years),
  async morning({ pool, devices }) {
    setServerBack(0)
    for (const { till } of devices) till?.standQuiet()
    await releaseScheduledOrders(pool, Date.now() / 1000)
    // Nobody pays yesterday's code any more.
    await pool.query(`update charges set state = 'cancelled' where state = 'open' and way <> 'terminal'`)
  },
} satisfies Record<string, Happening>
