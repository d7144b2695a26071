import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { textOf, type BridgeMessage } from './hostedPage'

interface ReportKind {
  /** How the file's name begins. */
  prefix: string
  /** The service that makes the file; without one the message's `url` is the file. */
  service?: Extract<keyof typeof AppConstants, `${string}Report`>
}

const usualPrefix = 'daily_orders_report_mtd_'

/** The files that the page can ask for, by the action of its message. */
export const reportKinds: Readonly<Record<string, ReportKind>> = {
  [BridgeActions.k_download_sales_report]: { prefix: usualPrefix, service: 'salesReport' },
  [BridgeActions.k_download_eod]: { prefix: usualPrefix, service: 'eodReport' },
  [BridgeActions.k_download_eod_daterange]: { prefix: 'data_over__date_range_', service: 'eodReport' },
  [BridgeActions.k_download_order_report]: { prefix: 'order_report_', service: 'orderReport' },
  [BridgeActions.k_download_dish_report]: { prefix: 'dish_report_', service: 'dishReport' },
  [BridgeActions.k_download_cash_report]: { prefix: 'cash_report_', service: 'cashReport' },
  [BridgeActions.k_download_addons_report]: { prefix: 'download_addons_report_', service: 'addonsReport' },
  [BridgeActions.k_download_inventory_status_report]: {
    prefix: 'inventory_status_report_',
    service: 'inventoryReport',
  },
  [BridgeActions.k_download_custom_report]: { prefix: usualPrefix, service: 'reportPromotionReport' },
  [BridgeActions.k_download_inventory_report]: { prefix: 'inventory_report_' },
  [BridgeActions.k_download_inventory_purchase_order_report]: { prefix: 'inventory_purchase_order_report_' },
  [BridgeActions.k_download_s3_url]: { prefix: usualPrefix },
}

/** By `report_type`. */
const salesPrefixes = new Map([
  ['1', 'sales over time_'],
  ['2', 'sales by payment method_'],
  ['4', 'sales by transaction_'],
])

/** The report's kind and dates, and the extension of its address. None of it may lead to another folder. */
export function reportFileName(message: BridgeMessage, address: URL): string {
  const { action = '', report_type, date, start_date, end_date } = message
  const salesPrefix = action === BridgeActions.k_download_sales_report && salesPrefixes.get(textOf(report_type))
  const dates = (textOf(date) || textOf(start_date)) + (textOf(end_date) && `_to_${end_date}`)
  const extension = /\.\w+$/.exec(address.pathname)?.[0] ?? ''
  const name = (salesPrefix || reportKinds[action].prefix) + dates + extension
  return name
    .replace(/[/\\]/g, '-')
    .replace(/\p{C}/gu, '')
    .replace(/\.{2,}/g, '.')
}
