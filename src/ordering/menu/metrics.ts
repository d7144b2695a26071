import { isTablet, u } from '../../common/theme'

/** What the menu's rows and grids line up by. */
export const columns = isTablet ? 4 : 3
export const gap = isTablet ? 12 : 8
export const margin = u(isTablet ? 16 : 12)
export const tileHeight = u(isTablet ? 148 : 132)
