/*
 * Runs `watchFlags` against a real store with a single cart flag. Since the watcher looks in a
 * microtask, each test dispatches and then awaits a resolved promise before it expects a result.
 */
import { expect, test, vi } from 'vitest'
import { ActionCreators, configureStore } from './index'
import { watchFlags } from './watchFlags'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

const { updateCartItemFunc, initiateUpdateCurrentCartFunc: toggle } = ActionCreators

function cartJobs() {
  const store = configureStore()
  const done: string[] = []
  const watch = () =>
    watchFlags(store, { cartLine: ({ cartReducer }) => cartReducer.initiateUpdateCartItem }, () => {
      done.push(store.getState().cartReducer.updateCartItemId)
      // Lowers the flag, as a command must: left up, it would count as known and the second
      // request would go unnoticed.
      store.dispatch(toggle())
    })
  return { store, done, watch }
}

test('runs a command once per request, after the handler, with the data dispatched last', async () => {
  const { store, done, watch } = cartJobs()
  watch()
  store.dispatch(toggle())
  store.dispatch(updateCartItemFunc('remove_item', 'first'))
  expect(done).toEqual([])
  await Promise.resolve()
  store.dispatch(updateCartItemFunc('remove_item', 'second'))
  store.dispatch(toggle())
  await Promise.resolve()
  expect(done).toEqual(['first', 'second'])
})

test('finds a flag that was raised before it began, and nothing once it is over', async () => {
  const { store, done, watch } = cartJobs()
  store.dispatch(updateCartItemFunc('remove_item', 'early'))
  store.dispatch(toggle())
  const stop = watch()
  await Promise.resolve()
  store.dispatch(toggle())
  // The toggle has already queued a look, so unsubscribing alone would come too late.
  stop()
  await Promise.resolve()
  expect(done).toEqual(['early'])
})
