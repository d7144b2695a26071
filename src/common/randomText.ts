const lettersAndDigits = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ'

/** For the ids that devices make; not for secrets. */
export function generateRandomString(length = 10, alphabet = lettersAndDigits, random = Math.random): string {
  return Array.from({ length: Math.max(length, 0) }, () => alphabet[Math.floor(random() * alphabet.length)]).join('')
}

/** 32 hexadecimal digits that no other device will draw. */
export const newUuid = (): string => crypto.randomUUID().replaceAll('-', '')
