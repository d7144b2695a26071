/*
 * Writes lock settings into the stored session and reads it back, in turn without a session, with
 * one, and while one is being removed.
 */
import { expect, test, vi } from 'vitest'
import { storedSession } from '../store'
import { updateIdleTimeLocalStorage, updateLockScreenLocalStorage } from './storedLockSettings'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

const idle = (lock_screen_idle: number) => updateIdleTimeLocalStorage({ settings: { global: { lock_screen_idle } } })

test('the stored session learns the lock settings, keeps all the rest, and stays away after a log-out', async () => {
  await idle(120)
  expect(await storedSession.read()).toBeNull()
  const global = { lock_screen: 1, lock_screen_idle: 30, split_bill: 1 }
  const session = {
    loggedInToken: 't',
    loggedInUser_Details: { user_name: 'Ana', restaurant_settings: { print: {}, global } },
  }
  await storedSession.write(JSON.stringify(session))
  await idle(120)
  await updateLockScreenLocalStorage(false)
  await updateLockScreenLocalStorage(undefined)
  // `session` holds this same object, so it now describes the expected result; the stored text was
  // made earlier and is unaffected. The `undefined` above must leave `lock_screen` at 0.
  Object.assign(global, { lock_screen: 0, lock_screen_idle: 120 })
  expect(JSON.parse((await storedSession.read())!)).toEqual(session)

  // Not awaited, so the edit is requested while the removal may still be under way, and must not
  // bring the session back.
  void storedSession.remove()
  await idle(60)
  expect(await storedSession.read()).toBeNull()
})
