/*
 * Gives findCard neighbour lists as Linux, macOS and Windows print them, and expects the card as
 * written there, or null where the entry is incomplete or all zeros.
 */
import { expect, test } from 'vitest'
import { findCard } from './networkCard'

// The last row's address lacks the final 0 of the one sought.
test.each([
  ['192.168.1.50     0x1         0x2         00:26:ab:0c:1d:5e     *        eth0', '00:26:ab:0c:1d:5e'],
  ['192.168.1.50     0x1         0x0         00:00:00:00:00:00     *        eth0', null],
  ['? (192.168.1.50) at 0:26:ab:c:1d:5e on en0 ifscope [ethernet]', '0:26:ab:c:1d:5e'],
  ['? (192.168.1.50) at (incomplete) on en0 ifscope [ethernet]', null],
  ['  192.168.1.50          00-26-ab-0c-1d-5e     dynamic   \r', '00-26-ab-0c-1d-5e'],
  ['192.168.1.5      0x1         0x2         00:26:ab:0c:1d:5e     *        eth0', null],
])('"%s" names the card %s', (line, card) => {
  expect(findCard(`Address\n${line}\n`, '192.168.1.50')).toBe(card)
})
