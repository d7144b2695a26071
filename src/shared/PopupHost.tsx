import { memo, type ComponentType } from 'react'
import { ModalRank } from '../platform/Modal'
import { ActionTypes, useAppDispatch, useAppSelector, type RootState } from '../store'
import { setPopupVisible } from '../store/popup'
import { PopupBoundary } from '../ui'

type Condition = keyof RootState['popup'] | ((state: RootState) => boolean)

/** A line of a screen's table of popups: while which flag or condition it exists, what it is, and in which layer. */
export type HostedPopup = readonly [when: Condition, popup: ComponentType, layer?: keyof typeof ranks]

/** Within a layer the popup that opened last lies on top; of two that open together, the later line. */
const ranks = { inline: 0, modal: 1, question: 2 }

/** Draws the popups of a table. One that is closed doesn't exist: nothing but its condition is watched. */
export const PopupHost = memo(function PopupHost({ popups }: { popups: readonly HostedPopup[] }) {
  return popups.map((line, position) => <Hosted key={position} line={line} />)
})

function Hosted({ line: [when, Popup, layer = 'inline'] }: { line: HostedPopup }) {
  const isOpen = useAppSelector((state) => (typeof when === 'string' ? state.popup[when] : when(state)))
  const dispatch = useAppDispatch()
  const close = () => {
    // A condition doesn't say which flag has opened the popup.
    dispatch(typeof when === 'string' ? setPopupVisible(when, false) : { type: ActionTypes.CLOSE_ALL_POPUPS })
  }
  return (
    <PopupBoundary isOpen={isOpen} close={close}>
      {isOpen && (
        <ModalRank value={ranks[layer]}>
          <Popup />
        </ModalRank>
      )}
    </PopupBoundary>
  )
}
