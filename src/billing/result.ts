import { getLocalizedData } from '../common/numberTexts'
import type { FeeLine } from './feeLines'

export interface BillResult {
  fees: BillFee[]
  bill_total: number
  bill_total_text: string
  message: string
  status: number
}

export interface BillFee extends FeeLine {
  value_text: string
}

/** The bill as everybody else sees it, its amounts also as the country writes them. */
export function billResult(fees: readonly FeeLine[], bill_total: number, country?: string | null): BillResult {
  const result = { fees, bill_total, message: 'Bill generated', status: 1 }
  return getLocalizedData(result, '', country, [], ['value', 'bill_total']) as BillResult
}
