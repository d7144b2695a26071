import { memo, type ComponentType } from 'react'
import { ModalRank } from '../platform/Modal'
import { useAppSelector, type RootState } from '../store'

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
  if (!isOpen) return null
  return (
    <ModalRank value={ranks[layer]}>
      <Popup />
    </ModalRank>
  )
}
