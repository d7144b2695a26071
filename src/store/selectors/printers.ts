import { isPrintV2Enabled, isShowDelayPrint } from '../../common/restaurantSettings'
import type { RootState } from '../rootReducer'
import { selectGlobalSettings } from './restaurant'

export const selectHasPrinters = ({ user }: RootState): boolean => Object.keys(user.printerList).length > 0

export const selectNoOfPrinterNotConnected = ({ user }: RootState): number =>
  Object.values(user.printerList).filter(({ isConnected }) => !isConnected).length

/** Those that don't print say themselves what they need, such as paper. */
export const selectPrintersAreThere = ({ user }: RootState): boolean =>
  Object.values(user.printerList).every(({ isConnected, trouble }) => isConnected || trouble)

/** There are printers, and all of them answer. */
export const selectPrinterConnected = (state: RootState): boolean =>
  selectHasPrinters(state) && selectNoOfPrinterNotConnected(state) === 0

/** Orders with late slips, however many each has. */
export const selectDelayedOrderCount = ({ dashboard }: RootState): number => dashboard.delayPrintEventsArr.length

export const selectPrinterProblemCount = (state: RootState): number =>
  selectNoOfPrinterNotConnected(state) + selectDelayedOrderCount(state)

/** Whether the desk's header has a printer button. While the summary is open, that draws it in the header's place. */
export const selectHasPrinterButton = (state: RootState): boolean =>
  isPrintV2Enabled(state.realmReducer.restaurantDetail) && selectHasPrinters(state)

/** The number on the button; 0 for no badge. */
export const selectPrinterBadge = (state: RootState): number =>
  isShowDelayPrint(state.realmReducer.restaurantDetail) ? selectPrinterProblemCount(state) : 0

/** The action that raises the popup behind the button. */
export const selectPrinterButtonAction = ({ realmReducer }: RootState) =>
  isShowDelayPrint(realmReducer.restaurantDetail) ? 'SET_PRINT_STATUS_LIST_VISIBLE' : 'SET_PRINTERS_CONNECTED_VISIBLE'

/** Whether the button calls for attention: it rests for the delay, shakes for the duration, and so on. */
export const selectPrinterShakes = (state: RootState): boolean =>
  selectGlobalSettings(state)?.shake_enabled === 1 && selectHasPrinterButton(state) && !selectPrinterConnected(state)
export const selectShakeDelay = (state: RootState): number => selectGlobalSettings(state)?.shake_timeout || 180_000
export const selectShakeDuration = (state: RootState): number => selectGlobalSettings(state)?.shake_duration || 10_000
