import { StyleSheet } from 'react-native'
import { Colors } from './colors'
import { h, isTablet, m, touch, u, v } from './screen'

export { Colors, h, isTablet, m, touch, u, v }

/** The four cuts of the app's font, each a family of its own; `fonts.css` says which files they are. */
export const Fonts = {
  fontFamilyEnLight: 'HelveticaNeue-Light',
  fontFamilyEnRegular: 'HelveticaNeue',
  fontFamilyEnMedium: 'HelveticaNeue-Medium',
  fontFamilyEnBold: 'HelveticaNeue-Bold',
} as const

/** The cuts as styles. Both languages are written in them, so no text has to watch the store for its font. */
export const font = StyleSheet.create({
  light: { fontFamily: Fonts.fontFamilyEnLight },
  regular: { fontFamily: Fonts.fontFamilyEnRegular },
  medium: { fontFamily: Fonts.fontFamilyEnMedium },
  bold: { fontFamily: Fonts.fontFamilyEnBold },
})

/** A card lies flat; only what covers something throws a shadow. */
export const Shadows = {
  bar: `0 -4px 16px ${Colors.ink}0f`,
  over: `0 16px 48px ${Colors.ink}3d`,
} as const

export const Styles = StyleSheet.create({
  /** Takes the room that its neighbours leave, and gives way to them. */
  grow: { flex: 1, minWidth: 0, minHeight: 0 },
  /** Its size comes from outside, so what changes in it is laid out and painted without the rest of the page. */
  contained: { contain: 'strict' } as object,
  card: { borderWidth: 1, borderColor: Colors.line, borderRadius: u(8), backgroundColor: Colors.white },
  /** Holds the buttons under what scrolls. */
  foot: { borderTopWidth: 1, borderTopColor: Colors.line, backgroundColor: Colors.white, boxShadow: Shadows.bar },
  /** The frame is doubled by a shadow, so that nothing inside moves. */
  chosen: {
    borderColor: Colors.primaryBlue,
    backgroundColor: Colors.blueTint,
    boxShadow: `inset 0 0 0 1px ${Colors.primaryBlue}`,
  },
  /** A typed text that can't be counted with. */
  wrong: { color: Colors.danger },

  // Of those that follow the app uses three; `AppCommon` offers them all.
  container: { flex: 1 },
  containerCenter: { flex: 1, alignItems: 'center' },
  containerWhiteBg: { flex: 1, backgroundColor: Colors.white },
  containerWhiteCenter: { flex: 1, alignItems: 'center', backgroundColor: Colors.white },
  centerPopup: {
    position: 'absolute',
    top: 20,
    width: '100%',
    height: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
    zIndex: 100,
  },

  textInputContainer: { flex: 1, marginHorizontal: h(36) },
  textInputLabel: { fontSize: m(16), textAlign: 'left', color: Colors.textInputLabelColor },
  textInputSeperator: { height: v(10) },
  textInput: { flex: 1, height: v(48), fontSize: m(16), color: Colors.textColor },
  noBorderLeftInput: {
    borderWidth: m(1),
    fontSize: m(16),
    color: Colors.darkGray,
    borderLeftColor: Colors.transparent,
    borderTopLeftRadius: 0,
    borderBottomLeftRadius: 0,
  },

  heightSeperator8: { height: v(8) },
  heightSeperator12: { height: v(12) },
  heightSeperator16: { height: v(16) },
  heightSeperator24: { height: v(24) },
  heightSeperator32: { height: v(32) },
  heightSeperator40: { height: v(40) },
  heightSeperator48: { height: v(48) },
  heightSeperator56: { height: v(56) },
  heightSeperator64: { height: v(64) },

  widthSeperator8: { width: h(8) },
  widthSeperator12: { width: h(12) },
  widthSeperator16: { width: h(16) },
  widthSeperator20: { width: h(20) },
  widthSeperator24: { width: h(24) },
  widthSeperator32: { width: h(32) },
  widthSeperator40: { width: h(40) },
  widthSeperator48: { width: h(48) },
})
