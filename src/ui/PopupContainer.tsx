import { createContext, useId, type ReactNode } from 'react'
import { SafeAreaView, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors } from '../common/theme'
import { Modal } from '../platform/Modal'
import './popup.css'

interface PopupContainerProps {
  isOpen?: boolean
  /** The popup's card. */
  children?: ReactNode
  position?: 'center' | 'flex-end'
  isSafeAreaViewApplied?: boolean
  style?: StyleProp<ViewStyle>
  /** What Escape and the device's back key do in a popup without a `PopupHeader`. */
  onRequestClose?(): void
}

/** The id by which a popup's header names the popup. */
export const PopupTitleId = createContext<string | undefined>(undefined)

/** The dimmed overlay that every popup lies on. It covers the whole screen and takes every touch beside the card. */
export function PopupContainer({
  isOpen = false,
  children,
  position = 'center',
  isSafeAreaViewApplied = false,
  style,
  onRequestClose,
}: PopupContainerProps) {
  const titleId = useId()
  const arranged = [styles.arranged, { alignItems: position }]
  return (
    <Modal visible={isOpen} onRequestClose={onRequestClose} labelledBy={titleId}>
      <PopupTitleId value={titleId}>
        {isSafeAreaViewApplied ? (
          <View style={[styles.overlay, style]}>
            <SafeAreaView {...aroundCard} style={arranged}>
              {children}
            </SafeAreaView>
          </View>
        ) : (
          <View {...aroundCard} style={[styles.overlay, arranged, style]}>
            {children}
          </View>
        )}
      </PopupTitleId>
    </Modal>
  )
}

const aroundCard = {
  // Marks the element for popup.css.
  dataSet: { popup: '' },
  // Whoever misses the card goes on typing in its field.
  onMouseDown(event: MouseEvent) {
    if (event.target === event.currentTarget) event.preventDefault()
  },
}

const styles = StyleSheet.create({
  overlay: { position: 'absolute', width: '100%', height: '100%', backgroundColor: Colors.modalBackground },
  arranged: { flex: 1, justifyContent: 'center' },
})
