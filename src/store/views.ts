import { follow } from './follow'
import type { AppStore, RootState } from './rootReducer'

const wholeStores = new WeakMap<AppStore, AppStore>()

/**
 * The store as a screen's components watch it. A tap on a dish is four actions in the cart's slice, and each would ask
 * every component of every screen, the covered desk included, whether it has changed. Of that slice only `currentCart`
 * is ever drawn, and only by the screen that `showsCart`.
 */
export function viewOf(store: AppStore, { showsCart }: { showsCart: boolean }): AppStore {
  const drawn = (state: RootState) =>
    Object.values({ ...state, cartReducer: showsCart && state.cartReducer.currentCart })
  const view = { ...store, subscribe: (listener: () => void) => follow(store, drawn, listener) }
  wholeStores.set(view, store)
  return view
}

/** Whatever doesn't draw hears of every action. */
export const wholeOf = (store: AppStore): AppStore => wholeStores.get(store) ?? store
