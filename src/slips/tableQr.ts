/*
 * Builds the print record for a slip with a QR code that opens a table's ordering page. The
 * restaurant's settings first decide the path of the link, or that there is none; then the printer
 * and paper width decide the layout, and the rows are put together in the order in which they
 * print.
 */
import { Config } from '../common/config'
import { determineConnectionType } from '../common/printerAddress'
import { attempt } from './attempt'
import { KeyName, type FontSize } from './constants'
import { formatv2 } from './layout/rows'
import type { PrintCell, PrintDataRecord, PrintLine } from './printRecord'
import type { SlipRestaurant } from './printSettings'
import { receiptPrinterOf } from './receiptPrinter'
import { localize } from './texts/localize'
import { wallClock } from './texts/wallClock'

/** A code by which the guests of a table order until it expires; null where the restaurant can't offer that. */
export function generateDynamicQrPrintData(
  restaurant: SlipRestaurant | null | undefined,
  tableId: string | null,
  tableNo: string | null,
  expiry: number,
  userAppBaseUrl = Config.baseUrlUserApp,
  language: string | null = 'en-US',
  deviceIdentifier = '',
  qrsize = 550,
): PrintDataRecord | null {
  return attempt(() => {
    // A missing restaurant and one without an ordering path both end in null here, before any
    // printer is looked up.
    const path = restaurant && orderingPath(restaurant)
    if (!path) return null
    // Each path already ends in "?" or "&", so `tid` can follow directly.
    const link = `${userAppBaseUrl}${path}tid=${tableId}&validity=${validityOf(expiry, restaurant)}`
    const ptr_name = receiptPrinterOf(deviceIdentifier, restaurant, restaurant.printer ?? '')
    const p_width = restaurant.settings?.print?.p_width || 72
    // Both conditions must hold: a network printer with 48 or 58 wide paper keeps the large
    // heading and the single expiry line. The fallback width of 72 is never narrow.
    const isNarrow = determineConnectionType(ptr_name) === 'bluetooth' && (p_width === 48 || p_width === 58)
    const expiresAt = `${localize(KeyName.Expires_At, language)} `
    const expiryText = expiryTextOf(expiry, restaurant)
    const validity = isNarrow ? [expiresAt, expiryText] : [expiresAt + expiryText]
    return {
      type: 'dynamicQR',
      ptr_name,
      p_width,
      ptr_id: 'dynamicQR',
      data: [
        row('heading', { name: localize(KeyName.Scan_to_Order_Now, language) }, isNarrow ? 's' : 'l'),
        row('qrString', { name: link, qrsize }),
        row('tableInfo', { name: (tableNo ?? '').toUpperCase() }, 'l'),
        ...validity.map((name) => row('validUpto', { name })),
      ],
    }
  }, null)
}

/** A restaurant of a food court takes such orders only through the court's kiosk. */
function orderingPath({ id, nameid, foodcourt, settings }: SlipRestaurant): string | null {
  // The kiosk check has to come first, as a food court's restaurant would otherwise get null even
  // with `is_kiosk` set.
  if (settings?.global?.is_kiosk === 1) return `/fc/${nameid}?`
  return foodcourt ? null : `/dynamic/set_restaurant_qr.php?restaurant_id=${id}&`
}

/** The guests' web app reads the expiry from between two pieces of the restaurant's id. */
function validityOf(expiry: number, { id }: SlipRestaurant): string {
  // With the id "abcd1234wxyz" and the expiry 1709645400 this gives "abcd1709645400wxyz". The
  // pieces have a fixed length of four, so the expiry may have any number of digits.
  return `${id?.slice(0, 4)}${expiry}${id?.slice(-4)}`
}

/** "Mar 05, 2024, 09:30:00 PM" */
function expiryTextOf(expiry: number, restaurant: SlipRestaurant): string {
  // The expiry is in seconds: 1709645400 gives the text above for a restaurant without a
  // `time_zone`. Months count from 1, so "03" picks index 2, "Mar".
  const { year, month, day, hour, minute, second, dayPeriod } = wallClock(expiry, restaurant)
  return `${months[Number(month) - 1]} ${day}, ${year}, ${hour}:${minute}:${second} ${dayPeriod}`
}

/**
 * These stay English whatever the print language; only the label before the expiry is translated.
 */
const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

function row(key: string, cell: PrintCell, size: FontSize = 's'): PrintLine {
  return formatv2(key, [cell], size, 'b', 'c')
}
