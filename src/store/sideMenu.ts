import { AppConstants } from '../common/appConstants'
import { defineSlice } from './defineSlice'

/** Which screen or back-office section the home shell shows, and how its side menu stands. */
export const sideMenu = defineSlice(
  () => ({
    currentScreen: AppConstants.DASHBOARD as string,
    /** True while the device is locked. */
    isHidden: false,
    /** Icons without their titles. */
    isCollapsed: true,
    /** The side menu's entry that the embedded page asked to open. */
    nextScreen: null as number | null,
  }),
  {
    SET_NAVIGATION: { payload: 'currentScreen', creator: 'setNavigation' },
    SET_HIDDEN: { payload: 'isHidden', creator: 'setHidden' },
    SET_COLLAPSED: { payload: 'isCollapsed', creator: 'setCollapsed' },
    SET_NEXT_SCREEN: { payload: 'nextScreen', creator: 'setNextScreen' },
  },
)

export const SideMenuActions = sideMenu.creators
