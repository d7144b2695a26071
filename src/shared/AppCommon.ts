// The app itself doesn't import this: theme, settings, texts, analytics and shared helpers through one entry.

export { Colors, Fonts, Styles } from '../common/theme'
export { Config } from '../common/config'
export { string, stringE } from '../i18n'
export { getJitsuClient, JITSU_EVENTS, jitsuEvent, jitsuIdentify, jitsuScreen } from '../analytics'

export { decimalValidation, getLocaleNumber, roundUptoN, strToIdNumber } from '../common/money'
export { convertToDecimal, onChangeCashInput } from '../common/typedAmount'
export { checkDiscountInputValidation } from '../common/typedDiscount'

export { encrypt } from '../common/pinCipher'
export {
  checkCompleteDataSavedInLocal,
  getBitWiseBoolean,
  getPrepaidOrderSettingsFromRestaurant,
  isMultipleCashierEnabled,
  isPrintV2Enabled,
  isShowDelayPrint,
} from '../common/restaurantSettings'
export { getLockScreenIdleTime, lockEnabled } from '../store/sessionSettings'

export {
  fetchOrderBillObj,
  fetchOrderDetailObj,
  findRestaurantDeviceObjUsingUniqueId,
  getAllOrderDetailObject,
  getBalance,
  getCashMgtObject,
  getStaffDataWithId,
  isSubCategoryAvailable,
} from '../common/orderLookups'
export { isRunningOrder, isScheduledOrder } from '../common/orderStatus'
export { getComboItemDetails, showOrderStatusTag } from '../common/orderTexts'
export { formatTime, getCurrentTimeInSeconds, getDateTimeInFormat, getDuration, isToday } from '../common/time'
export { createNewItemObject } from '../common/voidItem'

export { emailValidation, toastErrorHandler, validateIP } from '../common/fieldMessages'
export { determineConnectionType, isPrinterConnectedToIpAddress } from '../common/printerAddress'
export { generateRandomString } from '../common/randomText'
export { checkPrinterConnection } from '../platform/checkPrinterConnection'
export { fetchDeviceIdentifierFromKeychain } from '../platform/deviceIdentifier'
export { getCompleteImageUrl } from '../platform/images'
export { showOptionsAlert } from '../platform/showOptionsAlert'
export { useIsFloatingKeyboard } from '../platform/useIsFloatingKeyboard'
export { versionCheck } from '../platform/versionCheck'

export { All_Permissions, authActions, Role, staffPermissionsArr } from '../access/permissions'
export { getStaffCredentials } from '../access/staffPin'
export { updateIdleTimeLocalStorage, updateLockScreenLocalStorage } from '../access/storedLockSettings'
export {
  bitMappings,
  id_denominations,
  my_denominations,
  staticAlphabetList,
  staticCategoryColorsList,
  staticOrderType,
} from '../common/restaurantTables'

export { realmLogin } from '../database/syncUser'
export {
  getPaymentInfoObject,
  initiatePineLabPaymentInfoAPI,
  removePaymentObjFromLocalStorage,
  savePaymentInfoLocalStorage,
} from './cardTerminalPayments'
