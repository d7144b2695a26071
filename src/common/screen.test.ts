/*
 * The layout is worked out once, while the module loads, so each pair of screen and window sizes
 * gets a fresh import.
 */
import { Dimensions } from 'react-native'
import { expect, test, vi } from 'vitest'

// Half a tablet is 640 wide, less than min(768, 800), hence a phone; the smallest tablet passes
// because min(768, 600) is its own width.
test.each([
  ['a tablet', [1280, 800], [1280, 800], 'tablet'],
  ['a tablet held upright', [800, 1280], [800, 1280], 'tablet'],
  ['the smallest tablet held upright', [600, 960], [600, 960], 'tablet'],
  ['a tablet with its keyboard open', [1280, 800], [1280, 420], 'tablet'],
  ['a window on a desk', [1920, 1080], [900, 700], 'tablet'],
  ['a third of a tablet', [1280, 800], [400, 800], 'phone'],
  ['half a tablet', [1280, 800], [640, 800], 'phone'],
  ['a phone', [390, 844], [390, 764], 'phone'],
  ['a phone on its side', [390, 844], [844, 390], 'phone'],
])('%s has the layout that fits its window', async (_, screen, window, layout) => {
  // Without this, later rows would get the first row's module from the cache.
  vi.resetModules()
  const size = ([width, height]: number[]) => ({ width, height, scale: 1, fontScale: 1 })
  vi.spyOn(Dimensions, 'get').mockImplementation((of) => size(of === 'screen' ? screen : window))
  // Has to come before the import below, which then reads the spied sizes.
  vi.doMock('react-native', () => ({ Dimensions }))
  const { isTablet } = await import('./screen')
  expect(isTablet ? 'tablet' : 'phone').toBe(layout)
})
