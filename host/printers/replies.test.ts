/*
 * Feeds each row's bytes to a fresh reader and compares the replies in order.
 */
import { expect, test } from 'vitest'
import { replyReader } from './replies'

const status = 0x12
const xoff = 0x13
const xon = 0x11

// An XOFF uses up none of the three bytes that follow 0x10, so in the third row only the last 0x00
// gives 'done'.
test.each([
  ['answers of every kind', [status, 0x00, 0x32, 0x0f, 0x72], ['status', 'done', 'status', 'done', 'status']],
  ['an automatic status around an answer', [0x00, 0x18, 0x00, 0x0c, 0x0f, status], ['done', 'report', 'status']],
  ['an automatic status with an XOFF in it', [0x10, 0x00, xoff, 0x00, 0x0f, 0x00], ['report', 'pause', 'done']],
  ['two automatic statuses', [0x10, 0, 0, 0, 0x18, 0, 0x0c, 0, xon, 0], ['report', 'report', 'goOn', 'done']],
  ['the end of a clearing', [0x37, 0x25, 0x00, 0x00], ['cleared', 'done']],
  ['bytes that no printer sends', [0xff, 0x80, status], ['status']],
])('%s', (_, bytes, replies) => {
  const read = replyReader()
  // Bytes that belong to a message or match none give null, which the filter drops.
  expect(bytes.map(read).filter(Boolean)).toEqual(replies)
})
