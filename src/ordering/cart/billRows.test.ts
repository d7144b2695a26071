import { expect, test } from 'vitest'
import type { BillFee } from '../../billing'
import { rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { chargeRows } from './billRows'

const restaurant = newRecord(rd, {
  fees: [
    { id: 'service_tax_1', order_type: [0], status: 1 },
    { id: 'sst_tax', order_type: [0], status: 1 },
    { id: 'packaging_charge', order_type: [1, 2] },
  ],
  settings: { global: { skip_service_chrg: 1, skip_pkg_chrg: 1, skip_pkg_chrg_order_type: 4 } },
})

function rows(orderType: number, billed: string[], skipServiceCharge = 0) {
  const fees = ['item_total', ...billed, 'round_off'].map((id) => ({ id, name: id, value: 1 }) as BillFee)
  return chargeRows({ fees }, restaurant, orderType, { skipServiceCharge, skipPackagingCharge: 0 }).map(
    ({ name, waiver, isWaived }) => (waiver ? `${name}: ${isWaived ? 'add' : 'remove'}` : name),
  )
}

test('a charge can be taken off where the restaurant allows it, and keeps a row to be put back by', () => {
  expect(rows(0, ['service_tax_1', 'sst_tax'])).toEqual(['service_tax_1: remove', 'sst_tax'])
  expect(rows(0, [], 1)).toEqual(['Service Charge: add', 'SST @0%'])
  expect(rows(2, ['packaging_charge'])).toEqual(['packaging_charge: remove'])
  expect(rows(1, ['packaging_charge'])).toEqual(['packaging_charge'])
  const switchedOff = rows(1, [])
  expect(switchedOff).toEqual([])
})
