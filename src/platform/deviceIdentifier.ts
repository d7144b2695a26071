import { keychain } from './keychain'

/** The user name of the keychain pair whose password identifies this device to the restaurant. */
export const deviceIdentifierUser = 'gnxkupwdopektzspcw'

export async function fetchDeviceIdentifierFromKeychain(): Promise<string | undefined> {
  const pair = await keychain.get()
  return pair?.username === deviceIdentifierUser && pair.password ? pair.password : undefined
}
