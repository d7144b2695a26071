/*
 * Checks which addresses pass as printers, with the virtual ones beginning at port 8470.
 */
import { expect, test } from 'vitest'
import { isPrinterAddress } from './address'

test('windows reach printers of the network and the virtual ones, and no service that stands beside them', () => {
  const printers = ['192.168.1.50:9100', '10.0.0.7:4000', '127.0.0.1:9100', '127.0.0.1:8470', '00:11:22:aa:bb:cc']
  expect(printers.filter((address) => !isPrinterAddress(address, 8470))).toEqual([])

  // Port 22 is below the lowest port allowed, and `isIPv4` rejects the leading zero in 0177.
  const others = [
    '127.0.0.1:5432',
    '0.0.0.0:8301',
    '0177.0.0.1:5432',
    '192.168.1.1:22',
    '/dev/tty1',
    'database:9100',
    'Cashier',
  ]
  expect(others.filter((address) => isPrinterAddress(address, 8470))).toEqual([])
})
