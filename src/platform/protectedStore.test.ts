import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { deviceStore } from './deviceStore'
import { keychain } from './keychain'
import { protectedStore } from './protectedStore'

test('secrets lie on the device in cipher, under one key that nobody can export', async () => {
  await Promise.all([protectedStore.set('storage_Key', 'first'), keychain.set('device', 'hush')])
  expect(await protectedStore.get('storage_Key')).toBe('first')
  expect(await keychain.get()).toEqual({ username: 'device', password: 'hush' })

  const store = await deviceStore()
  const [key] = await store.getAll('keys')
  await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow()
  const entry = await store.get('protected', 'keychain')
  expect(Buffer.from(entry!.data).toString()).not.toContain('hush')
})

test('an entry put under another name is refused', async () => {
  await protectedStore.set('syncUser/mine', 'text')
  const store = await deviceStore()
  await store.put('protected', (await store.get('protected', 'syncUser/mine'))!, 'syncUser/yours')
  await expect(protectedStore.get('syncUser/yours')).rejects.toThrow()
  expect(await protectedStore.get('settings')).toBeNull()
})
