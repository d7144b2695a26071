/*
 * Node's own crypto, given the same key, vector and secret, works out what both PIN functions must
 * return.
 */
import { createCipheriv, createHmac } from 'node:crypto'
import { expect, test } from 'vitest'
import { applySettings } from './config'
import { encrypt, signPin } from './pinCipher'

test('PINs read the same as those that the back office wrote', () => {
  // AES-256 needs a key of 32 bytes and CBC a vector of 16, so those two stay ASCII; an HMAC
  // secret may have any length, and é tests its UTF-8 bytes.
  const [key, iv, secret] = ['Az09+/=!Az09+/=!Az09+/=!Az09+/=!', 'Vector-of-16-ch.', 'a longer secret, é included']
  applySettings({ jwtEncryptionKey: key, jwtEncryptionKeyIV: iv, ENCRYPTION_SECRET: secret })
  const cipher = createCipheriv('aes-256-cbc', key, iv)
  expect(encrypt('4711')).toBe(cipher.update('4711', 'utf8', 'hex') + cipher.final('hex'))
  expect(signPin('4711')).toBe(createHmac('sha256', secret).update('4711').digest('hex'))
})
