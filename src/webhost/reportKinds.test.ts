import { expect, test } from 'vitest'
import { reportFileName } from './reportKinds'

test.each([
  [
    { action: 'download_sales_report', report_type: '2', start_date: '2024-03-01', end_date: '2024-03-31' },
    'a.pdf',
    'sales by payment method_2024-03-01_to_2024-03-31.pdf',
  ],
  [{ action: 'download_sales_report', report_type: 3, date: 'a', start_date: 'b' }, 'a', 'daily_orders_report_mtd_a'],
  [{ action: 'download_cash_report' }, 'a.xlsx?signed=1.2', 'cash_report_.xlsx'],
  [{ action: 'download_dish_report', end_date: 'b' }, 'v1.2/file', 'dish_report__to_b'],
  [{ action: 'download_order_report', date: '../..\\x\n.' }, 'a.csv', 'order_report_.-.-x.csv'],
])('%o at %s is saved as %s', (message, path, name) => {
  expect(reportFileName(message, new URL(path, 'https://files.example'))).toBe(name)
})
