import { StyleSheet } from 'react-native'
import { Styles, touch, u } from '../common/theme'

/** Prices and amounts end on one edge; what is pressed stands in a column of its own to the right of it. */
export const controlWidth = touch(44)

/** What the blocks of the order panel share. */
export const panel = StyleSheet.create({
  block: { paddingLeft: u(16), paddingRight: u(4) },
  heading: { paddingTop: u(12), paddingBottom: u(4) },
  control: { width: controlWidth, alignItems: 'center' },
  /** Reaches as far to the right as it does to the left. */
  wide: { marginRight: u(12) },
  note: { marginRight: u(12), marginBottom: u(10) },
  foot: { ...Styles.foot, gap: u(12), paddingHorizontal: u(16), paddingTop: u(12), paddingBottom: u(16) },
  buttons: { alignItems: 'stretch' },
  tile: { width: touch(64) },
})
