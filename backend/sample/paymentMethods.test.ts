/*
 * Fills an empty set of records with the sample's payment methods and checks that each of their
 * channels, in lower case, belongs to a group that bills can print.
 */
import { expect, test } from 'vitest'
import { payment_config } from '../../src/database/schema'
import { paymentGroupOf } from '../../src/slips/bills/paymentMethods'
import { addPaymentMethods } from './paymentMethods'
import { Records } from './records'

test('bills can print each way to pay', () => {
  const records = new Records()
  addPaymentMethods(records, 0)
  const channels = records.of(payment_config).map(({ data }) => data!.channel_id!.toLowerCase())
  expect(channels).toContain('cash')
  expect(channels.filter((channel) => !paymentGroupOf(channel))).toEqual([])
})
