import { Config } from '../common/config'
import { determineConnectionType } from '../common/printerAddress'
import { attempt } from './attempt'
import { FontSize, KeyName } from './constants'
import { localize } from './localize'
import type { PrintDataRecord } from './printRecord'
import type { SlipRestaurant } from './printSettings'
import { receiptPrinterOf } from './receiptPrinter'
import { centred } from './rows'
import { wallClock } from './wallClock'

/** A code by which the guests of a table order until it expires; null where the restaurant can't offer that. */
export function generateDynamicQrPrintData(
  restaurant: SlipRestaurant | null | undefined,
  tableId: string,
  tableNo: string,
  expiry: number,
  userAppBaseUrl = Config.baseUrlUserApp,
  language = 'en-US',
  deviceIdentifier = '',
  qrsize = 550,
): PrintDataRecord | null {
  return attempt(() => {
    const isKiosk = restaurant?.settings?.global?.is_kiosk === 1
    // The restaurants of a food court order through the court's kiosk.
    if (!restaurant || (restaurant.foodcourt && !isKiosk)) return null
    const { id, nameid } = restaurant
    const path = isKiosk ? `/fc/${nameid}?` : `/dynamic/set_restaurant_qr.php?restaurant_id=${id}&`
    const validity = `${id?.slice(0, 4)}${expiry}${id?.slice(-4)}`
    const link = `${userAppBaseUrl}${path}tid=${tableId}&validity=${validity}`
    const expiryText = expiryTextOf(expiry, restaurant)
    return generateDynamicQRPrinterObject(restaurant, tableNo, expiryText, link, qrsize, language, deviceIdentifier)
  }, null)
}

/** "Mar 05, 2024, 09:30:00 PM" */
function expiryTextOf(expiry: number, restaurant: SlipRestaurant): string {
  const { year, month, day, hour, minute, second, dayPeriod } = wallClock(expiry, restaurant)
  return `${months[Number(month) - 1]} ${day}, ${year}, ${hour}:${minute}:${second} ${dayPeriod}`
}

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

function generateDynamicQRPrinterObject(
  restaurant: SlipRestaurant,
  tableNo: string,
  expiryText: string,
  link: string,
  qrsize: number,
  language: string,
  deviceIdentifier: string,
): PrintDataRecord {
  const ptr_name = receiptPrinterOf(deviceIdentifier, restaurant, restaurant.printer ?? '')
  const p_width = restaurant.settings?.print?.p_width || 72
  const isNarrow = determineConnectionType(ptr_name) === 'bluetooth' && (p_width === 48 || p_width === 58)
  const row = (key: string, text: string, size: FontSize = FontSize.SMALL) => ({
    ...centred(text, { fs: size, ft: 'b' }),
    key,
  })
  const expiresAt = `${localize(KeyName.Expires_At, language)} `
  return {
    type: 'dynamicQR',
    ptr_name,
    p_width,
    ptr_id: 'dynamicQR',
    data: [
      row('heading', localize(KeyName.Scan_to_Order_Now, language), isNarrow ? FontSize.SMALL : FontSize.LARGE),
      { ...row('qrString', link), value: [{ name: link, qrsize }] },
      row('tableInfo', tableNo.toUpperCase(), FontSize.LARGE),
      ...(isNarrow
        ? [row('validUpto', expiresAt), row('validUpto', expiryText)]
        : [row('validUpto', expiresAt + expiryText)]),
    ],
  }
}
