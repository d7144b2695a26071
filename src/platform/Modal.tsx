import {
  createContext,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from 'react'
import { createPortal } from 'react-dom'
import { pressBack, useBackPress } from './backPress'
import { Draft } from './Draft'
import { ShownScreen, useWhileShown } from './shownScreen'

interface ModalProps {
  visible: boolean
  /**
   * Called for Escape and the device's back key, unless something inside the modal has used the key. Without it they do
   * nothing.
   */
  onRequestClose?(): void
  /** The id of the element that holds the title. */
  labelledBy?: string
  children?: ReactNode
}

const Host = createContext<HTMLElement | null>(null)

/** Of two modals the one of the higher rank lies on top; of the same rank, the one that opened last. */
export const ModalRank = createContext(0)

/** A dialog over the screen that it belongs to: what lies behind can be neither pressed nor tabbed to. */
export function Modal({ visible, ...layer }: ModalProps) {
  const host = useContext(Host)
  return visible && host ? createPortal(<Layer {...layer} />, host) : null
}

/** Whether one lies over the shown screen. */
export const useIsModalOpen = (): boolean => useSyncExternalStore(followModals, isModalOpen)

/** Frames a screen: its modals lie over `children` and are hidden with them. */
export function ModalHost({ children }: { children?: ReactNode }) {
  const [host, setHost] = useState<HTMLElement | null>(null)
  const shown = useContext(ShownScreen)
  useLayoutEffect(() => {
    if (host && shown) openOnlyLast(layersOf(host))
  }, [host, shown])

  return (
    <div ref={setHost} style={fill}>
      <div style={content} onFocus={rememberFocus}>
        <Host value={host}>{children}</Host>
      </div>
    </div>
  )
}

function Layer({ onRequestClose, labelledBy, children }: Omit<ModalProps, 'visible'>) {
  const ref = useRef<HTMLDivElement>(null)
  const rank = useContext(ModalRank)

  useLayoutEffect(() => {
    const layer = ref.current!
    const host = layer.parentElement!
    openOnlyLast(layersOf(host))
    return () => openOnlyLast(layersOf(host).filter((other) => other !== layer))
  }, [])
  useWhileShown(() => {
    count(1)
    return () => count(-1)
  })

  useEffect(() => {
    const onKeyDown = ({ key, isComposing, target }: KeyboardEvent) => {
      const isOurs = target === document.body || ref.current?.contains(target as Node)
      if (key === 'Escape' && !isComposing && isOurs && !ref.current?.closest('[inert]')) pressBack()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])

  // React passes events on to the component that opened the modal. A press inside the modal must not count as a press
  // there.
  return (
    <div
      ref={ref}
      role="dialog"
      aria-modal
      aria-labelledby={labelledBy}
      tabIndex={-1}
      style={{ ...fill, zIndex: rank }}
      onClick={(event) => event.stopPropagation()}
      onFocus={rememberFocus}
    >
      <BackKey onPress={onRequestClose} />
      <ModalHost>
        <Draft>{children}</Draft>
      </ModalHost>
    </div>
  )
}

/** Registers for the back key before the modal's content does, so that the content gets the key first. */
function BackKey({ onPress }: { onPress?(): void }) {
  useBackPress(() => {
    onPress?.()
    return true
  })
  return null
}

let open = 0
const listeners = new Set<() => void>()
const isModalOpen = () => open > 0

function count(change: 1 | -1): void {
  open += change
  listeners.forEach((listener) => listener())
}

function followModals(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

const fill = { position: 'absolute', inset: 0, outline: 'none' } as const
/**
 * Its own stacking order keeps everything that the screen lifts up, such as a dropdown or a banner, below its modals.
 */
const content = { ...fill, display: 'flex', flexDirection: 'column', isolation: 'isolate' } as const

const lastFocused = new WeakMap<Element, HTMLElement>()

function rememberFocus({ currentTarget, target }: { currentTarget: Element; target: HTMLElement }): void {
  if (currentTarget.contains(target)) lastFocused.set(currentTarget, target)
}

const layersOf = (host: HTMLElement) =>
  ([...host.children] as HTMLElement[]).sort((a, b) => Number(a.style.zIndex) - Number(b.style.zIndex))

/** Only the topmost modal can be used. It gets the focus, at the element that had it before. */
function openOnlyLast(layers: HTMLElement[]): void {
  const top = layers.at(-1)
  if (!top) return
  for (const layer of layers) layer.inert = layer !== top
  if (!top.contains(document.activeElement)) (lastFocused.get(top) ?? top).focus({ preventScroll: true })
}
