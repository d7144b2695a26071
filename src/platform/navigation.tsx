import { memo, useEffect, useMemo, useSyncExternalStore, type ComponentType, type ReactNode } from 'react'
import { View } from 'react-native'
import { log } from '../common/log'
import { leastWidth } from '../common/screen'
import { pressBack } from './backPress'
import { ModalHost } from './Modal'
import { ShownScreen } from './shownScreen'
import { watchBackKey } from './window'

export interface ScreenRequest {
  name: string
  id?: string
  props?: object
}

export interface ScreenEvent {
  componentId: string
  componentName: string
}

export interface StackedScreen {
  /** A number that, unlike the id, is never used twice: React then mounts a new root afresh, even under an old id. */
  serial: number
  name: string
  id: string
  props?: object
}

/** What a screen's component receives beside the properties of whoever shows it. */
export interface ScreenProps {
  componentId: string
}

type Wrap = (screen: ReactNode) => ReactNode
type ScreenListener = (event: ScreenEvent) => void

const registry = new Map<string, { Component: ComponentType<ScreenProps>; wrap: Wrap }>()
const appearListeners = new Set<ScreenListener>()
const stackListeners = new Set<() => void>()
let stack: readonly StackedScreen[] = []
let shownSoFar = 0

/** One stack of screens: the last is shown, the others stay mounted beneath it, hidden and out of reach. */
export const navigation = {
  /** `wrap` puts the contexts that a screen needs around it. */
  register(name: string, component: (props: never) => ReactNode, wrap: Wrap = (screen) => screen) {
    registry.set(name, { Component: component as ComponentType<ScreenProps>, wrap })
  },

  setRoot(screen: ScreenRequest) {
    change([named(screen)])
  },

  /** The same screen under the same id opens once, however often its button is tapped. */
  push(componentId: string, screen: ScreenRequest) {
    const isThere = stack.some(({ id, name }) => id === screen.id && name === screen.name)
    if (isInStack(componentId) && !isThere) change([...stack, named(screen, stack)])
  },

  /** Closes exactly this screen, so that a second tap on its back button doesn't close the one below. */
  pop(componentId: string) {
    if (isInStack(componentId) && componentId !== stack[0].id) {
      change(stack.filter(({ id }) => id !== componentId))
    }
  },

  popToRoot(componentId: string) {
    if (isInStack(componentId)) change(stack.slice(0, 1))
  },

  /** From the root to the screen that is shown. */
  stack: (): readonly StackedScreen[] => stack,

  onChange: (listener: () => void) => subscribe(stackListeners, listener),
  onAppear: (listener: ScreenListener) => subscribe(appearListeners, listener),
}

/** Draws the stack under what stands above every screen; the app mounts it once. */
export function NavigationRoot({ above }: { above?: ReactNode }) {
  const screens = useSyncExternalStore(navigation.onChange, navigation.stack, navigation.stack)
  useEffect(() => watchBackKey(() => void (pressBack() || leaveShownScreen())), [])
  return (
    <View style={rootStyle}>
      {above}
      <View style={windowStyle}>
        <View style={stackStyle}>
          {screens.map((screen, position) => (
            <ScreenFrame key={screen.serial} screen={screen} shown={position === screens.length - 1} />
          ))}
        </View>
      </View>
    </View>
  )
}

const rootStyle = { flex: 1, minWidth: 0 }
/** In a window that has become too narrow for a tablet's screens they can be pushed sideways. */
const windowStyle = { flex: 1, minHeight: 0, overflowX: 'auto' } as object
const stackStyle = { flex: 1, minWidth: leastWidth }

function leaveShownScreen(): void {
  if (stack.length > 1) change(stack.slice(0, -1))
}

const ScreenFrame = memo(function ScreenFrame({ screen, shown }: { screen: StackedScreen; shown: boolean }) {
  const { id: componentId, name: componentName } = screen
  // Created once, so that covering or uncovering a screen doesn't draw it again.
  const content = useMemo(() => contentOf(screen), [screen])
  useEffect(() => {
    if (shown) appearListeners.forEach((listener) => listener({ componentId, componentName }))
  }, [shown, componentId, componentName])

  return (
    <div inert={!shown} style={{ ...frameStyle, ...(!shown && coveredStyle) }}>
      <ShownScreen value={shown}>
        <ModalHost>{content}</ModalHost>
      </ShownScreen>
    </div>
  )
})

function contentOf({ name, id, props }: StackedScreen): ReactNode {
  const { Component, wrap } = registry.get(name)!
  return wrap(<Component {...props} componentId={id} />)
}

const frameStyle = { position: 'absolute', inset: 0 } as const
/**
 * Scroll positions stay as they are. `contentVisibility: 'hidden'` would spare half a millisecond of layout, but if
 * anything is being animated, Chromium now and then leaves the screen blank when it is uncovered.
 */
const coveredStyle = { visibility: 'hidden' } as const

function named({ name, id, props }: ScreenRequest, beneath: readonly StackedScreen[] = []): StackedScreen {
  if (!registry.has(name)) throw new Error(`No screen is registered as ${name}`)
  const serial = ++shownSoFar
  // Screens ask for ids such as the time of day, which two of them may share.
  const isFree = id !== undefined && !beneath.some((screen) => screen.id === id)
  return { serial, name, id: isFree ? id : `${name}#${serial}`, props }
}

function isInStack(componentId: string): boolean {
  const found = stack.some(({ id }) => id === componentId)
  if (!found) log(`navigation: ${componentId} is not on the stack any more`)
  return found
}

function change(screens: readonly StackedScreen[]): void {
  stack = screens
  stackListeners.forEach((listener) => listener())
}

function subscribe<T>(listeners: Set<T>, listener: T): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
