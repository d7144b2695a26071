/*
 * Walks one store and one navigation stack through a long run of moves and compares the current
 * screen's key and the stack's depth after each. The moves build on one another, so changing or
 * reordering one shifts what the later ones should give.
 */
import { expect, test } from 'vitest'
import { navigation } from '../platform/navigation'
import { configureStore } from './configureStore'
import * as screens from './screens'

const { backToHome, openScreen, showSection, unlockToHome, unlockToWork } = screens

test('the key follows every move of the stack, and nothing but a PIN gets past the lock', () => {
  const names = [
    'HomeScreen',
    'SyncProgressScreen',
    'PaymentScreen',
    'SplitBillScreen',
    'TimeoutScreen',
    'LockScreen',
  ] as const
  for (const name of names) navigation.register(screens.registeredName(name), () => null)
  const store = configureStore()
  screens.keepKeyInStep(store)
  screens.screenRedirection('HomeScreen', 'home', { country: 'MY', language: 'en' }, '{}')
  const back = () => screens.closeScreen(navigation.stack().at(-1)!.id)
  const ask = () => openScreen('TimeoutScreen', { currentScreen: store.getState().sideMenu.currentScreen })

  // Each row holds a move, the key expected after it and the depth. Unlocking to work returns to
  // Reports when that section lay beneath, and to the Dashboard from the sync screen. Under the
  // lock, opening a payment or going home changes nothing: still 'Lock Screen' at 4.
  const moves: [() => unknown, string, number][] = [
    [() => openScreen('SyncProgressScreen'), 'SYNC_PROGRESS_SCREEN', 2],
    [() => openScreen('LockScreen'), 'Lock Screen', 3],
    [unlockToWork, 'Dashboard', 1],
    [() => showSection(store.dispatch, 'Reports'), 'Reports', 1],
    [ask, 'Timeout Screen', 2],
    [back, 'Reports', 1],
    [ask, 'Timeout Screen', 2],
    [() => openScreen('LockScreen'), 'Lock Screen', 3],
    [unlockToWork, 'Reports', 1],
    [() => openScreen('PaymentScreen'), 'PAYMENT_SCREEN', 2],
    [() => openScreen('PaymentScreen'), 'PAYMENT_SCREEN', 2],
    [() => showSection(store.dispatch, 'Menu'), 'PAYMENT_SCREEN', 2],
    [() => openScreen('SplitBillScreen'), 'PAYMENT_SCREEN', 3],
    [ask, 'Timeout Screen', 4],
    [back, 'PAYMENT_SCREEN', 3],
    [() => openScreen('LockScreen'), 'Lock Screen', 4],
    [() => openScreen('PaymentScreen'), 'Lock Screen', 4],
    [backToHome, 'Lock Screen', 4],
    [unlockToHome, 'Dashboard', 1],
  ]
  // The comma runs the move first and then reads key and depth, before the next move starts.
  const seen = moves.map(([move]) => (move(), [store.getState().sideMenu.currentScreen, navigation.stack().length]))
  expect(seen).toEqual(moves.map(([, ...after]) => after))
})
