import { beforeEach, expect, test, vi } from 'vitest'
import { storedSession } from './session'
import { getLockScreenIdleTime, getSoundSettings, lockEnabled } from './sessionSettings'

vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
beforeEach(() => storedSession.remove())

const atLogin = { global: { lock_screen: '1', lock_screen_idle: 30 }, sounds: { repeat: 3, selected: 'bell.wav' } }
const logIn = () => storedSession.write(JSON.stringify({ loggedInUser_Details: { restaurant_settings: atLogin } }))

test('the synced restaurant has the first word, the last log-in the second', async () => {
  await logIn()
  expect(await lockEnabled({ settings: { global: { lock_screen: 0 } } })).toBe(false)
  expect(await lockEnabled({ settings: { global: {} } })).toBe(true)
  expect(await getLockScreenIdleTime(null)).toBe(30)
  expect(await getSoundSettings({ settings: {} })).toMatchObject({ repeat: 3, selected: 'bell.wav' })
})

test('with neither there is no lock and no sound', async () => {
  expect(await lockEnabled(null)).toBe(false)
  expect(await getLockScreenIdleTime(null)).toBeUndefined()
  await expect(getSoundSettings(null)).rejects.toThrow()
})
