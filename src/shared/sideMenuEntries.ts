import {
  Armchair,
  BadgePercent,
  BookOpen,
  CalendarClock,
  ChartColumn,
  ChartPie,
  CircleQuestionMark,
  ConciergeBell,
  LayoutDashboard,
  Package,
  Settings,
} from 'lucide-react'
import { lockDevice } from '../access/lockDevice'
import type { Permission } from '../access/permissions'
import { AppConstants } from '../common/appConstants'
import { ActionTypes, openScreen, showSection, type AppDispatch, type RootState } from '../store'
import type { IconName } from '../ui'

const { DASHBOARD, APP_SETTINGS, LOCK_SCREEN, LOGOUT_SCREEN } = AppConstants

/** The name that the back office's page knows an entry by, its key, its text, its picture and what it takes. */
const entries = [
  ['dashboard', DASHBOARD, 'orderDashboard', LayoutDashboard],
  ['reports', 'Reports', 'reports', ChartColumn, 'CAN_VIEW_REPORT'],
  ['tableService', 'Table Service', 'tableService', ConciergeBell, 'CAN_VIEW_TABLE_SERVICE'],
  ['tables', 'Tables', 'tables', Armchair],
  ['tableBookings', 'Table Bookings', 'tableBookings', CalendarClock],
  ['menu', 'Menu', 'menu', BookOpen, 'CAN_VIEW_MENU_ITEM'],
  ['restaurantAnalytics', 'Restaurant Analytics', 'restaurantAnalytics', ChartPie, 'CAN_VIEW_RESTAURANT_ANALYTICS'],
  [
    'sectionsPrinters',
    'Sections & Printers',
    'sectionsAndPrinters',
    'print',
    'CAN_VIEW_SECTION_SETTINGS',
    'CAN_VIEW_PRINTER_SETTINGS',
  ],
  ['inventory', 'Inventory', 'inventory', Package, 'CAN_VIEW_INVENTORY_LIST'],
  ['promotions', 'Promotions', 'promotions', BadgePercent, 'CAN_VIEW_PROMOTION'],
  ['appSettings', APP_SETTINGS, 'appSettings', Settings],
  ['helpCenter', 'Help Center', 'helpCenter', CircleQuestionMark],
  ['lockScreen', LOCK_SCREEN, 'lockScreen', 'lock'],
  ['logout', LOGOUT_SCREEN, 'logout', 'logout'],
] as const satisfies readonly (readonly [string, string, string, IconName, ...Permission[]])[]

export const SideMenuAssets = entries.map(([uid, title, , icon, ...permissions], index) => ({
  index,
  uid,
  title,
  icon,
  permissions: permissions as readonly Permission[],
}))

export type SideMenuEntry = (typeof SideMenuAssets)[number]

/** The key of each entry's text, by its title. */
export const sideMenuDict = Object.fromEntries(entries.map(([, title, label]) => [title, label])) as Record<
  SideMenuEntry['title'],
  (typeof entries)[number][2]
>

/** Goes where an entry leads, for a tap on it and for the page that asks for it. */
export function chooseMenuEntry(dispatch: AppDispatch, { title }: Pick<SideMenuEntry, 'title'>): void {
  if (title === LOCK_SCREEN) return lockDevice(dispatch)
  if (title === APP_SETTINGS) return void openScreen('SettingsScreen')
  if (title !== LOGOUT_SCREEN) return showSection(dispatch, title)
  showSection(dispatch, DASHBOARD)
  dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: true })
}

/** The entry that is drawn as chosen: the section that is shown, else the order desk. */
export function selectActiveIndex({ sideMenu }: RootState): number {
  const { title, index } = SideMenuAssets.find((entry) => entry.title === sideMenu.currentScreen) ?? SideMenuAssets[0]
  return title === APP_SETTINGS || title === LOCK_SCREEN ? 0 : index
}
