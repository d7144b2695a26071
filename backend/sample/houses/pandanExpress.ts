import type { House } from '../house'
import { dapurPandan } from './dapurPandan'

/** A small branch that works with the web back office instead of a database of its own. */
export const pandanExpress: House = {
  ...dapurPandan,
  id: '1202',
  isWebMode: true,
  login: { email: 'express@dapurpandan.example', password: 'roti-canai' },
  staff: [
    { name: 'Nadia Kamal', role: 'owner', pin: '2468', gender: 'female', since: 4 },
    { name: 'Ravi Kumar', role: 'cashier', pin: '3690', gender: 'male', since: 4 },
  ],
  floors: [{ name: 'Counter', tables: [['1', 2], ['2', 2], ['3', 4], ['4', 4]] }],
  record: {
    ...dapurPandan.record,
    name: 'Dapur Pandan Express',
    nameid: 'pandanexpress',
    ruid: 'dpx',
    address: '3 Lebuh Pandan, 10200 George Town, Pulau Pinang',
    city: 'George Town',
  },
}
