/*
 * Pins down how print settings are read: defaults stand in wherever a value is missing, and the
 * platform number setting also depends on the order passed with it.
 */
import { describe, expect, test } from 'vitest'
import { DefaultConfigurablePrintSettings } from './layout/fieldTables'
import { getPrintLanguage, getSettingVal } from './printSettings'

describe('print settings', () => {
  const withPrint = (print: object) => ({ settings: { print } })

  test('read as their defaults until the restaurant sets them', () => {
    // The gap may lie at any depth, from no restaurant at all to a print section whose own values
    // are null or empty.
    for (const restaurant of [null, {}, { settings: null }, withPrint({ master_docket: null, format_code: '' })]) {
      expect(getSettingVal(restaurant, 'master_docket')).toBe(0)
      expect(getSettingVal(restaurant, 'format_code')).toBe(0)
      expect(getSettingVal(restaurant, 'response_format')).toBeNull()
      expect(getSettingVal(restaurant, 'configurable_settings')).toBe(DefaultConfigurablePrintSettings)
      expect(getPrintLanguage(restaurant)).toBe('en-US')
    }
    // A stored 0 counts as set, so it must not turn into the default null.
    expect(getSettingVal(withPrint({ response_format: 0 }), 'response_format')).toBe(0)
    expect(getSettingVal({ settings: { menu: { item_code: 16 } } }, 'item_code')).toBe(16)
  })

  test('print a platform number only for orders that came from a platform by themselves', () => {
    const restaurant = withPrint({ show_op_order_id: 15 })
    const bits = (order?: object) => getSettingVal(restaurant, 'show_op_order_id', order)
    expect(bits({ platform: 'grabfood', order_by: 'auto' })).toBe(15)
    // Each case breaks one condition, and 15 becomes 0.
    expect([
      bits(),
      bits({ platform: 'corvana', order_by: 'auto' }),
      bits({ platform: 'grab', order_by: 'MM' }),
    ]).toEqual([0, 0, 0])
  })
})
