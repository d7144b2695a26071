import { keyHeader, keyProtocol } from '../common/deviceKey'
import { log } from '../common/log'
import { protectedStore } from './protectedStore'

let key: string | null = null

/**
 * What the device's cookie holds, kept where no embedded page can reach it. Any such page can crowd the cookie out of
 * the browser's jar; so the app shows the key with what it asks of the host, whose answer brings the cookie back.
 */
export const deviceKey = {
  asHeader: (): Record<string, string> => (key ? { [keyHeader]: key } : {}),
  asProtocols: (): string[] => (key ? [keyProtocol + key] : []),
  async recall(): Promise<void> {
    key = await protectedStore.get('deviceKey').catch(() => null)
  },
  async learnFrom({ headers }: Response): Promise<void> {
    const told = headers.get(keyHeader)
    if (!told || told === key) return
    key = told
    await protectedStore.set('deviceKey', told).catch((cause) => log("The device's key is not kept", cause))
  },
}
