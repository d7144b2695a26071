import { isPrinterConnectedToIpAddress } from '../common/printerAddress'
import type { RootState } from '../store'
import { selectHasPrinters } from '../store/selectors/printers'

/**
 * Only a printer that is known not to print is refused. About any other, such as the printer of another billing
 * counter, the print itself will tell.
 */
export function mayPrintAt(state: RootState, address: string): boolean {
  const { printerList } = state.user
  if (!address) return !selectHasPrinters(state)
  return !Object.hasOwn(printerList, address) || isPrinterConnectedToIpAddress(printerList, address)
}
