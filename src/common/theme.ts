import { StyleSheet } from 'react-native'
import { Colors } from './colors'
import { h, m, v } from './screen'

export { Colors, h, m, v }

/** The four cuts of the app's font, each a family of its own; `fonts.css` says which files they are. */
export const Fonts = {
  fontFamilyEnLight: 'HelveticaNeue-Light',
  fontFamilyEnRegular: 'HelveticaNeue',
  fontFamilyEnMedium: 'HelveticaNeue-Medium',
  fontFamilyEnBold: 'HelveticaNeue-Bold',
} as const

export const Styles = StyleSheet.create({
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
