// The app itself doesn't call this: `newCashEntry` makes its journal entries.

import { nowInSeconds } from '../../common/clock'
import { newUuid } from '../../common/randomText'
import type { InputOf, cash_mgt_entry } from '../../database/schema'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import { localize } from '../texts/localize'

export interface DrawerKick {
  /** 1 built, 0 not. */
  status: 0 | 1
  message: string
  txn_id: ''
  data: InputOf<typeof cash_mgt_entry>
}

/** The journal entry for a drawer that was opened without a payment; `drawers` tells whether there is one. */
export function cashDrawerKick(
  restaurant: SlipRestaurant | null | undefined,
  drawers: readonly unknown[] | null | undefined,
  staffName: string,
  reason: string | null = null,
  language: string | null = null,
  now = nowInSeconds(),
  newId = newUuid,
): DrawerKick {
  if (!restaurant || drawers?.length === 0) return { status: 0, message: '', txn_id: '', data: {} }
  return {
    status: 1,
    message: localize('drawer_opened_successfully', language || getPrintLanguage(restaurant)),
    txn_id: '',
    data: {
      restaurant_id: restaurant.id,
      txn_id: newId(),
      type: 'drawer-kick',
      staff_name: staffName,
      amount: null,
      reason,
      created_at: now,
    },
  }
}
