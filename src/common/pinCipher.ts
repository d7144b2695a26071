import { cbc } from '@noble/ciphers/aes.js'
import { hmac } from '@noble/hashes/hmac.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { Config } from './config'

/** A staff PIN as the back office stores it: AES-256-CBC under the deployment's key, in hexadecimal. */
export function encrypt(pin: string): string {
  const cipher = cbc(utf8ToBytes(Config.jwtEncryptionKey), utf8ToBytes(Config.jwtEncryptionKeyIV))
  return bytesToHex(cipher.encrypt(utf8ToBytes(pin)))
}

/** An administrator's PIN as the back office signs it: HMAC-SHA256 in hexadecimal. */
export function signPin(pin: string): string {
  return bytesToHex(hmac(sha256, utf8ToBytes(Config.ENCRYPTION_SECRET), utf8ToBytes(pin)))
}
