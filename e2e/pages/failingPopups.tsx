import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { navigation, NavigationRoot } from '../../src/platform/navigation'
import { PopupHost, type HostedPopup } from '../../src/shared/PopupHost'
import { configureStore, useAppDispatch, useAppSelector } from '../../src/store'
import { setPopupVisible } from '../../src/store/popup'

function fail(): never {
  throw new Error('A field is missing')
}

function FailsToClose() {
  useEffect(() => fail, [])
  return <p>Cash Out is open</p>
}

const popups: readonly HostedPopup[] = [
  ['cashInVisible', fail],
  ['cashOutVisible', FailsToClose],
  [({ popup }) => popup.refundVisible, fail],
  [() => true, fail],
]

function Till() {
  const dispatch = useAppDispatch()
  const { cashInVisible, cashOutVisible, refundVisible } = useAppSelector(({ popup }) => popup)
  return (
    <>
      <button onClick={() => dispatch(setPopupVisible('cashInVisible', true))}>Cash In</button>
      <button onClick={() => dispatch(setPopupVisible('refundVisible', true))}>Refund</button>
      <button onClick={() => dispatch(setPopupVisible('cashOutVisible', !cashOutVisible))}>Cash Out</button>
      <p>{cashInVisible || cashOutVisible || refundVisible ? 'A popup is open' : 'The till is free'}</p>
      <PopupHost popups={popups} />
    </>
  )
}

const root = document.createElement('div')
root.style.cssText = 'display: flex; height: 100%'
document.body.replaceChildren(root)
const store = configureStore()
navigation.register('Till', Till, (screen) => <Provider store={store}>{screen}</Provider>)
createRoot(root).render(<NavigationRoot />)
navigation.setRoot({ name: 'Till', id: 'till' })
