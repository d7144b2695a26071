import type { Swipe } from '../../platform/swipe'
import type { Shelf } from './offer'

/** Stands in place of a category's id while the tiles of all categories are shown. */
export const mainMenu = ''

const leastSpeed = 0.5
const mostDrift = 80

/** A brisk swipe turns one page: to the left the next category, to the right the one before, or the main menu. */
export function categoryAfterSwipe(shelves: readonly Shelf[], selected: string, { dx, dy, speed }: Swipe): string {
  if (speed <= leastSpeed || Math.abs(dy) > mostDrift) return selected
  const pages = [mainMenu, ...shelves.map(({ category }) => category.id)]
  return pages[Math.max(0, pages.indexOf(selected)) - Math.sign(dx)] ?? selected
}
