/*
 * Holds the fixed ways to pay as a table that the panel reads. Each entry works out from the store
 * where it stands, or that it isn't offered, and carries either an action to run or a view to
 * open. QRIS has two entries with the same action; the design setting decides between them, so
 * they never show together.
 */
import { ArrowUpRight, SmartphoneNfc } from 'lucide-react'
import { AppConstants } from '../../common/appConstants'
import { Colors } from '../../common/theme'
import { string } from '../../i18n'
import type { RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectCountry, selectGlobalSettings } from '../../store/selectors/restaurant'
import { duitNowSign } from '../duitNow/DuitNowFace'
import { generateQrisPaymentLink } from '../qris/generateQrisPaymentLink'
import { selectSettlement } from '../settlement'
import { openPineLabTerminal } from '../terminal/terminalActions'
import { voucherSign, VouchersAvailable } from '../vouchers/VouchersAvailable'
import type { Way } from './way'

const qris = { icon: 'qr', color: Colors.redInk, select: generateQrisPaymentLink } as const

/** In the order in which the panel shows them. */
export const ways: readonly Way[] = [
  {
    ...qris,
    // Looked up when the row is drawn; a plain string would be fixed when the module loads.
    title: () => string('qris'),
    place: (state) => (hasQris(state) && !isNewPaymentDesign(state) ? 'above' : null),
    offlineTooltip: 'needToBeOnlinForQris',
  },
  {
    ...qris,
    title: () => string('onlineQRIS'),
    place: (state) => (hasQris(state) && isNewPaymentDesign(state) ? 'tile' : null),
    offlineReason: () => 'notWhileOffline',
  },
  {
    ...duitNowSign,
    title: () => AppConstants.duitNow,
    place: (state) => (selectCountry(state) === 'MY' && !isForGuest(state) ? 'above' : null),
    isAlwaysInSight: true,
    // A code of the restaurant's own needs no network.
    offlineReason: (state) => (selectGlobalSettings(state)?.duitnow_qrurl?.trim() ? null : 'notWhileOffline'),
    select: ({ dispatch }) => dispatch(setPopupVisible('duitNowVisible', true)),
  },
  {
    title: () => string('corvanaCardTerminal'),
    icon: SmartphoneNfc,
    color: Colors.blueInk,
    endIcon: ArrowUpRight,
    // Only an explicit 0 takes the terminal away: a missing setting, or no settings at all, leaves
    // it on offer. isNewPaymentDesign treats its setting the same way.
    place: (state) => (selectGlobalSettings(state)?.is_pine_lab_on !== 0 && !isForGuest(state) ? 'above' : null),
    offlineTooltip: 'needToBeOnlinForCorvanaCCTerminal',
    select: openPineLabTerminal,
  },
  {
    ...voucherSign,
    title: () => AppConstants.kVoucher,
    // Here a missing setting means no vouchers. Merged bills and a single guest's share are
    // excluded too.
    place: (state) =>
      selectGlobalSettings(state)?.tp_voucher === 1 && selectSettlement(state).kind === 'order' ? 'below' : null,
    offlineReason: () => 'voucherCantApply',
    View: VouchersAvailable,
  },
]

/** Configured methods stand in one grid; otherwise in rows by category. */
export const isNewPaymentDesign = (state: RootState): boolean =>
  selectGlobalSettings(state)?.offline_new_payment_design !== 0

/**
 * Reads the raw configured list and not the result of filterForPOS, so a QRIS method that the
 * filter drops for its payment_method or country still counts here.
 */
const hasQris = (state: RootState) =>
  selectCountry(state) === 'ID' &&
  !isForGuest(state) &&
  state.realmReducer.paymentConfigList.some((method) => method.method_type_text === 'QRIS' && method.status === 1)

/** The payment service knows whole bills only. */
const isForGuest = (state: RootState) => selectSettlement(state).kind === 'guest'
