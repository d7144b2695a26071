/*
 * A typed number is first cut down to what an order keeps, then rebuilt for dialling from that
 * kept form, so the kept form has to survive a second pass through `phoneDigits`.
 */
import { expect, test } from 'vitest'
import { dialledNumber, isInNumber, phoneDigits } from './phoneNumber'

// Length decides where no "+" or "00" leads: "60123456701" has 11 digits, at least the usual 10,
// and loses its 60, while "6532 1234" has 8 and keeps its 65.
test.each([
  ['+62', '0812-3456-7890', '081234567890', '+6281234567890'],
  ['+60', '+60 12-345 6701', '123456701', '+60123456701'],
  ['+60', '0123456701', '0123456701', '+60123456701'],
  ['+60', '60123456701', '123456701', '+60123456701'],
  ['+60', '0065 9123 4567', '+6591234567', '+6591234567'],
  ['+65', '6532 1234', '65321234', '+6565321234'],
  ['+65', '65 6532 1234', '65321234', '+6565321234'],
  ['+91', '91234 56789', '9123456789', '+919123456789'],
  ['+673', '+673 234 5678', '2345678', '+6732345678'],
  ['', '03-1234 567', '031234567', '031234567'],
  ['+60', '-', '', ''],
])('beside "%s" "%s" is kept as "%s" and dialled as "%s"', (dialCode, typed, kept, dialled) => {
  expect(phoneDigits(dialCode, typed)).toBe(kept)
  expect(dialledNumber(dialCode, kept)).toBe(dialled)
})

test.each([
  ['012-345 6701', true],
  ['+60 12-345', true],
  ['60123', true],
  ['6701', true],
  ['0345', false],
  ['x', false],
])('staff who search for "%s" mean +60 123456701: %s', (typed, isMeant) => {
  // Kept with or without its 0, the number is searched as 60123456701 and as 0123456701; "0345" is
  // in neither.
  for (const phone of ['123456701', '0123456701']) expect(isInNumber(typed, '+60', phone)).toBe(isMeant)
})
