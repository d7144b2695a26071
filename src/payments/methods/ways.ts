import { ScanQrCode } from 'lucide-react'
import type { ComponentType } from 'react'
import { AppConstants } from '../../common/appConstants'
import type { TextKey } from '../../i18n'
import type { AppStore, RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import type { IconName } from '../../ui'
import { selectSettlement } from '../settlement'

/** A way to pay beside cash and the restaurant's configured methods. */
export interface Way {
  title(): string
  icon: IconName
  color: string
  /** In place of the chevron at the end of its row. */
  endIcon?: IconName
  /** A row above or below the configured methods, or the first of their tiles; nothing while it isn't offered. */
  place(state: RootState): Place | null
  /** Its row stays while a category of methods is open. */
  isAlwaysInSight?: boolean
  /** Without a network its row answers with this, and starts nothing. */
  offlineTooltip?: TextKey
  /** Without a network its row is off, and says this. */
  offlineReason?: TextKey
  select?(store: AppStore): void
  /** What takes the place of the whole panel, under the way's own row, once it is chosen. */
  View?: ComponentType<{ onClose(): void }>
}

export type Place = 'above' | 'tile' | 'below'

/** In the order in which the panel shows them. */
export const ways: readonly Way[] = [
  {
    title: () => AppConstants.duitNow,
    icon: ScanQrCode,
    color: '#c2497a',
    place: (state) =>
      state.realmReducer.restaurantDetail?.country_code === 'MY' && !selectSettlement(state).guestId ? 'above' : null,
    isAlwaysInSight: true,
    select: ({ dispatch }) => dispatch(setPopupVisible('duitNowVisible', true)),
  },
]

/** Configured methods stand in one grid; otherwise in rows by category. */
export const isNewPaymentDesign = ({ realmReducer }: RootState): boolean =>
  realmReducer.restaurantDetail?.settings?.global?.offline_new_payment_design !== 0
