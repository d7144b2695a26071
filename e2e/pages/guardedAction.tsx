import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { AuthenticationPopup } from '../../src/access/AuthenticationPopup'
import { applySettings } from '../../src/common/config'
import { encrypt } from '../../src/common/pinCipher'
import { restaurant_user, role_permission } from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'
import { navigation, NavigationRoot } from '../../src/platform/navigation'
import { withPermission } from '../../src/shared/withPermission'
import { ActionCreators, ActionTypes, configureStore, useAppStore } from '../../src/store'

/** A counter whose staff on duty may not void a dish. Cook (1111) may not either, the manager (2345) may. */
applySettings({ jwtEncryptionKey: 'k'.repeat(32), jwtEncryptionKeyIV: 'v'.repeat(16), ENCRYPTION_SECRET: 's' })
const store = configureStore()
const member = (role: string, pin: string) =>
  newRecord(restaurant_user, { status: 1, hq_id: 'hq', all_outlets: 1, user_roles: [role], staff_cred: encrypt(pin) })
const mayVoid = newRecord(role_permission, {
  role: 'manager',
  all_outlets: 1,
  permissions: ['CAN_VOID_ITEM_FROM_ORDER'],
})
store.dispatch(ActionCreators.login('', '', 'hq', '', '', [], { restaurant_id: '12' }, false))
store.dispatch(ActionCreators.setRestaurantUserList([member('cook', '1111'), member('manager', '2345')]))
store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION_LIST, payload: [mayVoid] })
store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })

function Order() {
  const counter = useAppStore()
  const [voided, setVoided] = useState(0)
  return (
    <>
      <button onClick={() => withPermission(counter, 'VOID_ITEM', () => setVoided((count) => count + 1))}>
        Void a dish
      </button>
      <p>{voided} voided</p>
      <AuthenticationPopup />
    </>
  )
}

const root = document.createElement('div')
root.style.cssText = 'display: flex; height: 100%'
document.body.replaceChildren(root)
navigation.register('Order', Order, (screen) => <Provider store={store}>{screen}</Provider>)
navigation.register('Lock', () => null)
createRoot(root).render(<NavigationRoot />)
navigation.setRoot({ name: 'Order', id: 'order' })
window.screens = navigation

declare global {
  interface Window {
    screens: typeof navigation
  }
}
