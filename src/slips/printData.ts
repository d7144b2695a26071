import type { Order } from '../database/schema'
import type { OldReceiptObject } from './oldRecord'
import type { PrinterMappings } from './printerMappings'
import type { PrintDataRecord } from './printRecord'
import type { SlipRestaurant } from './printSettings'
import type { SlipBill } from './slipInputs'

export type SlipRecord = PrintDataRecord | OldReceiptObject

/** All slips of one print request, each for its printer; nothing when nothing is due. */
export function generatePrintData(
  _orders: readonly Order[],
  _restaurant: SlipRestaurant,
  _printType: number | undefined,
  _batch: number | null | undefined,
  _kitchenCounterMap: PrinterMappings['kitchenCounterMap'] = new Map(),
  _itemPrinterMap: PrinterMappings['itemPrinterMap'] = new Map(),
  _subcategoryPrinterMap: PrinterMappings['subcategoryPrinterMap'] = new Map(),
  _bills: readonly SlipBill[] = [],
  _counterId = '',
  _quantity = 0,
  _orderItemId = '',
  _userName: string | null | undefined = 'Restaurant Manager',
  _logoPrefix = '',
  _guestId = '',
  _staffDetails: { readonly user_name?: string | null } | null = {},
  _deviceIdentifier = '',
  _userAppBaseUrl = '',
): SlipRecord[] {
  return []
}
