import { Dimensions } from 'react-native'

/**
 * Screens are drawn for a tablet in landscape and a phone in portrait, and design units are the pixels of these two.
 * They are turned into sizes of this device once, when the app starts.
 */
const drawnFor = { tablet: { long: 1280, short: 800 }, phone: { long: 960, short: 480 } }

const sides = ({ width, height }: { width: number; height: number }) => ({
  long: Math.max(width, height),
  short: Math.min(width, height),
})

const screen = sides(Dimensions.get('screen'))
export const isTablet = screen.short === 0 || screen.short >= 600

const design = isTablet ? drawnFor.tablet : drawnFor.phone
const view = sides(Dimensions.get('window'))
const along = (view.long || design.long) / design.long
const across = (view.short || design.short) / design.short
const [horizontal, vertical] = isTablet ? [along, across] : [across, along]

/** Widths, gaps between neighbours, side paddings. */
export const h = (units: number): number => units * horizontal

/** Heights and the gaps between rows. */
export const v = (units: number): number => units * vertical

/** Fonts, borders and corners: they follow the width by half, so that text stays text on every screen. */
export const m = (units: number): number => units * (1 + (horizontal - 1) / 2)
