import { log } from '../common/log'
import { isMultipleCashierEnabled } from '../common/restaurantSettings'
import type { SlipRestaurant } from './printSettings'

/** The receipt printer of the billing counter that the device belongs to, else the given one. */
export function receiptPrinterOf(
  deviceIdentifier: string | null | undefined,
  restaurant: SlipRestaurant,
  otherwise: string,
): string {
  if (!isMultipleCashierEnabled(restaurant) || !deviceIdentifier) return otherwise
  const own = restaurant.receipt_printers?.find(
    ({ status, device_ids }) => status === 1 && device_ids?.includes(deviceIdentifier),
  )
  if (!own) log('Error No Printer Ip Mapped to this device')
  return own?.printer_ip || otherwise
}
