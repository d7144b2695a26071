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
export const isLargeScreen = screen.short === 0 || screen.short >= 600

const window = Dimensions.get('window')
const view = sides(window)
const uprightTablet = Math.min(768, screen.short)
/**
 * Beside another app, or as a narrow window on a desk, a large screen shows what a phone does. Only the width tells:
 * an on-screen keyboard and the browser's own bars take from the height.
 */
export const isTablet = isLargeScreen && (window.width || Infinity) >= uprightTablet

/** A window that is made narrower than this later on shows its screens in part. */
export const leastWidth = isTablet ? uprightTablet : 0

const design = isTablet ? drawnFor.tablet : drawnFor.phone
const along = (view.long || design.long) / design.long
const across = (view.short || design.short) / design.short
const [horizontal, vertical] = isTablet ? [along, across] : [across, along]

/** Widths, gaps between neighbours, side paddings. */
export const h = (units: number): number => units * horizontal

/** Heights and the gaps between rows. */
export const v = (units: number): number => units * vertical

/** Fonts, borders and corners: they follow the width by half, so that text stays text on every screen. */
export const m = (units: number): number => units * (1 + (horizontal - 1) / 2)

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value))
const even = isTablet ? between(0.8, Math.min(along, across), 1.25) : between(0.85, view.short / 390, 1)

/**
 * A size of the widget kit, the same in every direction: pixels of that tablet, and of a phone 390 wide. Screens are
 * laid out by flexible rows and columns, so it follows the window only as far as texts stay readable.
 */
export const u = (pixels: number): number => Math.round(pixels * even)

/** The line at the top of every screen, whatever the window: its place is kept, and nothing lies over it. */
export const topLine = 28

/** What a finger must hit never measures less, whatever the window. */
export const leastTouch = 44

/** The size of something that is pressed. */
export const touch = (pixels: number): number => Math.max(leastTouch, u(pixels))
