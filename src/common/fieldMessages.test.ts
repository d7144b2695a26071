/*
 * Checks what staff may type into printer and e-mail fields. The validators return nothing and
 * report through a callback, so small helpers catch what they tell.
 */
import { expect, test } from 'vitest'
import { emailValidation, validateIP } from './fieldMessages'
import { determineConnectionType } from './printerAddress'

test('a printer address is Bluetooth, network or nothing', () => {
  // Separators may be mixed, but G is no hexadecimal digit, and a network address needs its port.
  const addresses = ['00:11:22:AA:BB:CC', '00-11:22-aa:bb-cc', '192.168.1.50:9100', '192.168.1.50', '00:11:22:AA:BB:CG']
  expect(addresses.map(determineConnectionType)).toEqual(['bluetooth', 'bluetooth', 'network', null, null])
})

test('only whole IPv4 addresses pass, and an empty field has no error yet', () => {
  const isInvalid = (text: string) => {
    let told: boolean | undefined
    validateIP(text, (flag) => (told = flag))
    return told
  }
  expect(['', '0.0.0.0', '192.168.1.255'].map(isInvalid)).toEqual([false, false, false])
  // In turn: a part above 255, a leading zero, a final dot, three parts, and a port, which this
  // field doesn't take.
  expect(['192.168.1.256', '192.168.01.1', '192.168.1.1.', '1.1.1', '1.1.1.1:9100'].map(isInvalid)).not.toContain(false)
})

test('a mistyped e-mail address is told', () => {
  const error = (text: string) => {
    let told: string | null | undefined
    emailValidation(text, (message) => (told = message))
    return told
  }
  expect([' siti.n@corvana.example.com ', 'a@[10.0.0.1]'].map(error)).toEqual([null, null])
  for (const wrong of ['', 'siti@corvana', 'a..b@c.com', 'a b@c.com', 'a@b.c']) {
    expect(error(wrong), wrong).toBe('You have entered invalid email.')
  }
})
