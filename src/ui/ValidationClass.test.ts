/*
 * Checks the validator's rules one by one against values that pass and values that fail, then the
 * wording, order and language of its messages.
 */
import { expect, test } from 'vitest'
import { ValidationClass } from './ValidationClass'

/**
 * Shared by all cases, which lets the last test see whether a later call alters an earlier result.
 */
const validator = new ValidationClass()
const messages = (field: string, rules: string, lang?: string) =>
  validator.validate([{ field, rules, name: 'Name', lang }])

// `min:3.7` passes three characters, so only the whole part counts. `Required` and `constructor`
// stand for unknown rule names, which yield no message; the latter is also a property that plain
// objects inherit.
test.each([
  ['required', ['x'], ['', '   ']],
  ['email', ['ann.lee@my-shop.com.my', ' a@b.co '], ['', 'ann@shop', 'ann lee@shop.my', 'a@b.museum']],
  ['alpha', ['', 'Ann Lee'], ['Ann1', 'Änne']],
  ['max: 5', ['12345'], ['123456']],
  ['max', ['of any length at all'], []],
  ['min:3.7', ['123'], ['12', '']],
  ['numeric', ['12', '-3.5', '.5', '1e3', '0x1A'], ['', '12abc', '1,000', '1e', 'Infinity']],
  ['no_space', ['', 'one'], ['one two', 'one\ttwo']],
  ['min_words:2', ['fried rice', 'fried  rice'], ['rice', '']],
  ['Required', [''], []],
  ['constructor', [''], []],
])('%s passes %j and refuses %j', (rule, right, wrong) => {
  for (const field of right) expect(messages(field, rule), field).toEqual([])
  for (const field of wrong) expect(messages(field, rule), field).toHaveLength(1)
})

test('names every failing rule in order, in the language of the entry', () => {
  // The spaces round the bar must not matter.
  const first = messages('', 'required | email')
  expect(first).toEqual(['Name is required.', 'Name must be a valid email address.'])
  expect(messages('123456', 'max: 5')).toEqual(['The Name may not be greater than  5 characters.'])
  expect(messages('', 'required', 'id')).toEqual(['Name wajib diisi.'])
  expect(first, 'an earlier list stays as it was').toHaveLength(2)
})
