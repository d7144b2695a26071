/*
 * Knows the ways to pay: the name that guests see for each key, and the group that decides how a
 * bill shows it. Each group has its own table of names. The tables are merged into one lookup by
 * key, and their keys are listed once more by group. Both are built when the module loads, in that
 * order and below the tables, while the functions above read them only when called. Keys are
 * matched exactly, so callers that hold a channel in mixed case have to lower it first.
 */
import { AppConstants } from '../../common/appConstants'
import { isReceived } from '../../common/orderStatus'
import { ownEntry } from '../ownEntry'

/**
 * Names by key. Different keys may share a name, so a name can't be turned back into its key.
 */
type DisplayNames = Readonly<Record<string, string>>

/**
 * The order here counts: `getPmtMethods` returns its groups in it, whatever order the caller asks
 * in. A new group also needs its keys in `keysOf` and a case in the bill's rows, or its payments
 * print nothing there.
 */
export const PaymentGroup = {
  CASH: 1,
  ONLINE_WALLET: 2,
  ONLINE_CARD: 3,
  ONLINE_BANKING: 4,
  OFFLINE_METHOD: 5,
  OFFLINE_CARD: 6,
  REFUND_ONLY: 7,
} as const
/**
 * Shares its name with the object above, so one import serves for both the values and the type,
 * which is the union of the numbers 1 to 7.
 */
type PaymentGroup = (typeof PaymentGroup)[keyof typeof PaymentGroup]

/** The name under which guests know a way to pay; an unknown one goes by its key. */
export function getPmtMethodName(key: string): string {
  // `ownEntry` keeps inherited names out: "toString" comes back as it is. So does "RPP_DUITNOWQR",
  // as only the lower-case key is known, while "rpp_duitnowqr" gives "DuitNow".
  return ownEntry(config.pmt, key) ?? key
}

/**
 * The app itself doesn't call this: the ways to pay of some groups, by key. Look keys up with `ownEntry` or
 * `Object.hasOwn`.
 */
export function getPmtMethods(groups: readonly number[]): DisplayNames {
  // Filters the known groups rather than the numbers asked for, which drops repeats and unknown
  // numbers: [7, 1, 7, 8] becomes [1, 7].
  const chosen = Object.values(PaymentGroup).filter((group) => groups.includes(group))
  // Gives a plain object, which also answers to inherited names such as "toString"; hence the
  // advice above on how to look keys up.
  return Object.fromEntries(chosen.flatMap((group) => keysOf[group].map((key) => [key, config.pmt[key]])))
}

/** The group of a way to pay; none for an unknown key. */
export function paymentGroupOf(key: string): number | undefined {
  // The first group that holds the key wins, so a key has to stand in one table only. "cash" gives
  // 1, but "Cash" gives undefined.
  return Object.values(PaymentGroup).find((group) => keysOf[group].includes(key))
}

/**
 * Whether the guest paid by themselves, in their own app. The payment service also collects at the counter: by code and
 * on the card terminal.
 */
export function isPaidInApp({ payment_channel }: Payment): boolean {
  // A payment without a channel gets an empty key, which belongs to no group, and so doesn't count
  // as paid in the app.
  const key = payment_channel?.toLowerCase() ?? ''
  const isOnline = onlineGroups.includes(paymentGroupOf(key))
  // The key only has to contain one of the texts, so a longer key built around one of them is also
  // taken as paid at the counter. Both sides are in lower case for this.
  return isOnline && !onlineAtCounter.some((way) => key.includes(way.toLowerCase()))
}

/**
 * Typed as unknown so that `includes` accepts the undefined group of an unknown key; the answer is
 * then false.
 */
const onlineGroups: unknown[] = [PaymentGroup.ONLINE_WALLET, PaymentGroup.ONLINE_CARD, PaymentGroup.ONLINE_BANKING]
/**
 * Ways that stand in the online tables but are used at the counter. An entry here keeps such
 * payments on the bills of delivery platforms, where those made in the app are left out. As parts
 * of keys are matched, a very short entry could catch ways that it isn't meant for.
 */
const onlineAtCounter = [
  AppConstants.kPineLabs,
  AppConstants.kQris,
  AppConstants.duit_channel_id,
  AppConstants.duit_channel_id_new,
  AppConstants.boostDuitnowChannelId,
]

/** Every way to pay with its name, and the keys of each group. A payment's group decides how a bill shows it. */
export class PaymentConfig {
  /**
   * Only the names belong to the instance. The lists below come from the tables of this module, so
   * an instance with other names still returns the same keys.
   */
  constructor(readonly pmt: DisplayNames) {}

  /**
   * Reads its table when called, not when the instance is made, and returns a new array each time,
   * so a caller may change the result. The keys come in the order of the table. The lists that
   * follow work alike.
   */
  getOnlineWalletList = () => Object.keys(onlineWallets)
  getNetbankingList = () => Object.keys(onlineBanking)
  getCreditCardList = () => Object.keys(onlineCards)
  /**
   * Holds more than wallets: vouchers, settlements of delivery platforms and bank transfers stand
   * in the same table, and a bill treats them alike.
   */
  getOfflineWalletList = () => Object.keys(offlineMethods)
  getOfflineCreditCardList = () => Object.keys(offlineCards)
  /**
   * Kept out of the combined offline list below, so that list doesn't offer these keys as ways to
   * pay.
   */
  getOfflineRefundOnlyList = () => Object.keys(refundsOnly)

  // The app itself never asks for these three.
  getOnlinePmtMethods = () => [...this.getOnlineWalletList(), ...this.getCreditCardList()]
  /**
   * Banks come first, then wallets, then cards.
   */
  getAllOnlinePmtMethods = () => [...this.getNetbankingList(), ...this.getOnlinePmtMethods()]
  /**
   * Cash has no list method of its own, so its key is written out here and has to match the one in
   * the `cash` table.
   */
  getOfflinePmtMethods = () => ['cash', ...this.getOfflineCreditCardList(), ...this.getOfflineWalletList()]
}

/**
 * Just the fields that the functions here read. Callers pass richer payments and get their own
 * type back, with amounts and IDs intact.
 */
interface Payment {
  readonly status?: number | null
  readonly payment_channel?: string | null
  readonly payment_method?: string | null
}

/** The payments that went through, each with the name of its way to pay. */
export function getOnlySuccessfulPayments<T extends Payment>(payments?: readonly T[] | null): T[] {
  // Null and undefined both give an empty list, so callers can go straight on to its length.
  const successful = (payments ?? []).filter(isReceived)
  return successful.map((payment) => {
    const { payment_channel, payment_method } = payment
    // The channel goes before the method, and an empty text is passed over like null. Channel
    // "offline_visa" with method "Visa" is named "Visa Card"; without a channel, the method "cash"
    // is named "Cash".
    const name = getPmtMethodName(payment_channel || payment_method || '')
    // Makes a copy, so the bill's own payments stay as they were. A channel that exists is kept as
    // a key, because the group is looked up by it later; only a missing one is filled with the
    // name.
    return { ...payment, payment_channel: payment_channel || name, payment_method: name }
  })
}

/**
 * The one way whose bill rows show what was received and returned instead of a single amount.
 */
const cash = { cash: 'Cash' }

/**
 * On a bill these give the way to pay and the amount, without transaction IDs. The table decides
 * the group, not the name: the card terminal stands here too and is treated as a wallet.
 * "rpp_duitnowqr" and "bb_dnqr" are both called "DuitNow" but stay apart on a bill, since payments
 * are gathered by key.
 */
const onlineWallets = {
  boost: 'Boost',
  'mb2u_qrpay-push': 'Maybank QRPay',
  'tng-ewallet': 'Touch n Go',
  grabpay: 'Grab Pay',
  loyalty_cashback: 'Loyalty Cashback',
  shopeepay: 'ShopeePay',
  user_credits: 'User Credits',
  'ovo-open-api': 'OVO Open API',
  'shopeepay-emoney': 'ShopeePay',
  'dokuwallet-emoney': 'DOKU Wallet',
  'ovo-emoney': 'OVO',
  qris: 'QRIS',
  gopay: 'GoPay',
  rpp_duitnowqr: 'DuitNow',
  bb_dnqr: 'DuitNow',
  boost_duitnow: 'Boost DuitNow',
  'pine-labs-pos-channel': 'Corvana Credit Card Terminal',
  'pine-labs-upi-ewallet': 'PineLabs UPI/EWallet',
}

/**
 * Shown on a bill just as the wallets are. "credit" and "credit-card" share a name, yet payments
 * under both give two entries on one bill.
 */
const onlineCards = {
  credit: 'Credit Card',
  'credit-card': 'Credit Card',
  'pine-labs-credit-card': 'PineLabs credit card',
  'cimb-direct-debit': 'CIMB Direct Debit',
  'direct-debit': 'BRI Direct Debit',
  'pine-labs-debit-card': 'PineLabs Debit Card',
}

/**
 * The bill puts "FPX - " before these names, so it doesn't belong in the table: "fpx_mb2u" prints
 * as "FPX - Maybank".
 */
const onlineBanking = {
  fpx_amb: 'Am Bank',
  fpx_bimb: 'Bank Islam',
  fpx_cimbclicks: 'CIMB Bank',
  fpx_hlb: 'Hong Leong Bank',
  fpx_pbb: 'Public Bank',
  fpx_ocbc: 'OCBC Bank',
  fpx_scb: 'Standard Chartered Bank',
  fpx_abb: 'Affin Bank Berhad',
  fpx_abmb: 'Alliance Bank',
  fpx_uob: 'United Overseas Bank',
  fpx_bsn: 'Bank Simpanan Nasional',
  fpx_kfh: 'Kuwait Finance House',
  fpx_bkrm: 'Kerjasama Rakyat Malaysia',
  fpx_bmmb: 'Bank Muamalat',
  fpx_hsbc: 'HSBC',
  fpx_rhb: 'RHB Bank',
  fpx_mb2u: 'Maybank',
  'mandiri-virtual-account': 'Mandiri',
  'bni-virtual-account': 'BNI',
  'doku-virtual-account': 'DOKU',
  'bsm-virtual-account': 'Bank Syariah Indonesia (BSI)',
  'bca-virtual-account': 'BCA',
  'permata-virtual-account': 'Permata',
  'danamon-virtual-account': 'Danamon',
  'bri-virtual-account': 'BRI',
  'cimb-virtual-account': 'CIMB',
}

/** What staff record by hand: platforms that settle later, vouchers, bank QR codes, house accounts. */
const offlineMethods = {
  offline_online_pay: 'Online Bank Transfer',
  offline_boost: 'Offline Boost',
  offline_grabpay: 'Offline Grab Pay',
  'offline_mb2u_qrpay-push': 'Offline Maybank QRPay',
  'offline_tng-ewallet': 'Offline Touch n Go',
  offline_fpanda_settle: 'Food Panda Settlement',
  offline_grab_settle: 'Grab Food Settlement',
  offline_shopee_pay: 'Offline ShopeePay',
  offline_lazada_pay: 'Offline Lazada Pay',
  offline_klook_pay: 'Offline Klook',
  offline_fave_pay: 'Offline FavePay',
  offline_oddle: 'Offline Oddle',
  offline_hungry2u: 'Offline Hungry2U',
  offline_add_to_room: 'Add to Room Charges',
  offline_eatigo: 'Offline Eatigo',
  offline_bonuslink: 'Offline BonusLink',
  offline_delivery_partner: 'Delivery Radazor(Bank Deposit)',
  offline_website_stripe: 'Website(Stripe)',
  offline_bigpay: 'Offline BigPay',
  offline_others: 'Others',
  offline_no_payment_required: 'No Payment Required',
  offline_teleport: 'Teleport Settlement',
  offline_deliver_eat: 'DeliverEat Settlement',
  offline_aliments: 'Aliments Settlement',
  offline_airasia_food: 'AirAsia Food Settlement',
  offline_zesty_clickz: 'Zesty Clickz Settlement',
  offline_mulaeats: 'MulaEats Settlement',
  offline_meniaga: 'Meniaga Settlement',
  offline_easi_eats: 'Easi Eats Settlement',
  offline_dine_by_wix: 'Dine by Wix',
  offline_entertainment: 'Entertainment',
  offline_olarme: 'Olarme Settlement',
  offline_snailer: 'Snailer Settlement',
  offline_eatmol: 'Eatmol Settlement',
  offline_z_city: 'Z City',
  offline_fave_voucher: 'Fave Voucher',
  offline_klook_voucher: 'Klook Voucher',
  offline_shopee_voucher: 'Shopee Voucher',
  offline_lazada_voucher: 'Lazada Voucher',
  offline_beepit: 'Beepit Settlement',
  offline_shopee_food: 'Shopee Food Settlement',
  offline_staff: 'Staff',
  offline_revenue_monster: 'Revenue Monster',
  offline_voucher: 'Voucher',
  offline_wct_buddy: 'WCT Buddy',
  offline_sunway_pals: 'Sunway Pals',
  offline_union_experience_voucher: 'Union Experience Voucher',
  offline_ghl: 'GHL',
  offline_setia_voucher: 'Setia Voucher',
  offline_wct: 'WCT',
  offline_11street_voucher: '11street Voucher',
  offline_suria_klcc_voucher: 'Suria KLCC Voucher',
  offline_ambank_qr: 'AmBank QR',
  offline_candybar_voucher: 'Candybar Voucher',
  offline_one_shop: 'One Shop',
  offline_1_pay: '1 Pay',
  offline_sungei_wang_voucher: 'Sungei Wang Voucher',
  offline_quick_sent: 'Quick Sent Settlement',
  offline_mae_by_maybank: 'MAE by Maybank',
  offline_pbe_qr: 'PBe QR',
  offline_just_order_today: 'Just Order Today',
  offline_plug_n_pay: 'Plug n Pay',
  offline_easi_settlement: 'Easi Settlement',
  offline_gunners_settle: 'Gunners Settlement',
  offline_staff_meals: 'Staff Meals',
  offline_sunway_emall: 'Sunway eMall',
  offline_d_kocek: 'D Kocek',
  offline_live_express: 'Live Express',
  offline_woodsfield: 'Woodsfield',
  offline_ioupay: 'IOUpay',
  offline_umai: 'Umai',
  offline_smartbite: 'SmartBite',
  offline_ovo: 'Offline OVO',
  offline_dana: 'Offline DANA',
  offline_link_aja: 'Offline LinkAja',
  offline_gopay: 'Offline GoPay',
  offline_forestone: 'Forestone',
  offline_customer_credit: 'Customer Credit',
  offline_panda_pro: 'Panda Pro',
  offline_shopee_takeaway: 'Shopee Takeaway',
  offline_ioi_shopz: 'IOI Shopz',
  offline_symplified: 'Symplified',
  offline_rhb_qr: 'RHB QR',
  offline_grab_mart: 'Grab Mart Settlement',
  offline_panda_frozen: 'Panda Frozen',
  offline_setel: 'Setel',
  offline_bangsar_south: 'Voucher Bangsar South',
  offline_we_eat: 'We Eat Settlement',
  offline_setia_one_touch: 'Setia One Touch',
  offline_lalamove_settlement: 'Lalamove Settlement',
  offline_public_bank_qr: 'Public Bank QR',
  offline_minimart: 'Minimart',
  offline_alliance_bank_qr: 'Alliance Bank QR',
  offline_mcash: 'MCash',
  sama_sama_lokal: 'Sama Sama Lokal',
  offline_heineken: 'Heineken',
  nmoom: 'Nmoom',
  offline_qr__rhb: 'offline QR RHB',
  toyyib_pay: 'Toyyib Pay',
  public_bank_qrpay: 'Public Bank QRPay',
  offline_qris: 'Offline QRIS',
  traveloka_eats: 'Traveloka Eats',
  edc_hsbc: 'EDC HSBC',
  edc_bca_debit: 'EDC BCA Debit',
  edc_bca_credit: 'EDC BCA Credit',
  ar_cl: 'AR CL',
  down_payment: 'Down Payment',
  bayarlah: 'bayarlah',
  usm_po: 'USM PO',
  union_pay_online: 'UnionPay Online',
  delivery_pmt: 'Delivery',
  hospital_voucher: 'Hospital Voucher',
  shoppe_settlement: 'Shopee Settlement',
  gift_voucher: 'Gift Voucher',
  go_food: 'GoFood',
  kiplepay: 'KiplePay',
  cimb_duitnow: 'CIMB Duitnow QRPay',
  club_ioi: 'Club IOI',
  tiktok_seller: 'TikTok Seller',
  shoppe_partner: 'Shopee Partner',
  shopzpin: 'Shopzpin',
  cimb_1: 'CIMB',
  bank_islam: 'Offline Bank Islam',
  rev_pay: 'Rev Pay',
  offline_cimb: 'QR OFFLINE CIMB',
  offline_foodpanda: 'Offline FoodPanda Payment',
  hong__eong_bank: 'Hong Leong Bank QR Scan',
  pos_pay: 'POS Pay',
  tj_cash: 'TJ Cash',
  tj_e_wallet: 'TJ E-Wallet',
  pay_later: 'Pay Later',
  my_debit: 'MyDebit',
  offline_go_biz: 'GoBiz',
  offline_jcb: 'JCB',
  offline_offline_qris_gojek: 'Offline QRIS Gojek',
  offline_offline_qris_grab: 'Offline QRIS Grab',
  offline_cashback: 'Cashback',
  offline_edc_bni_debit: 'EDC BNI Debit',
  offline_edc_bni_credit: 'EDC BNI Credit',
  offline_ewallet: 'Offline E-Wallet',
  offline_catering_payment: 'Catering Payment',
  offline_advance_payment: 'Advance Payment',
  offline_card: 'Card',
  offline_oc: 'OC',
  offline_offline_bank_islam_qr: 'Bank Islam QR',
  offline_qris_bni: 'QRIS BNI',
  offline_transfer: 'Transfer',
  offline_other_credit_card: 'Other Credit Card',
  offline_other_debit_card: 'Other Debit Card',
  offline_misi_rakyat: 'Misi Rakyat',
  offline_deposit: 'deposit',
  offline_offline_qris_bca: 'Offline QRIS BCA',
  offline_offline_qris_permata: 'Offline QRIS Permata',
  offline_edc_btn: 'EDC BTN',
  offline_edc_permata: 'EDC Permata',
  offline_qr_payment: 'QR Payment',
  offline_offline_qr_payment: 'Offline QR Payment',
  offline_duitnow: 'DuitNow',
  offline_uob_qr: 'UOB QR',
  offline_standard_chartered_qr: 'Standard Chartered QR',
  offline_umai_cashback: 'Umai Cashback',
  offline_tlc: 'TLC',
  offline_umai_campaing: 'Umai Campaign',
  offline_union_pay: 'UnionPay',
  offline_online_cash: 'Online Cash',
  offline_bar_mixer: 'Bar Mixer',
  offline_bar_mixerr: 'Bar Mixer',
  offline_service_recovery: 'Service Recovery',
  offline_advance_deposit: 'Advance Deposit',
  'offline_on-line_cash': 'ON-LINE CASH',
  offline_grab_food: 'Offline GrabFood',
  offline_affin_bank_qr: 'Affin Bank QR',
  offline_offline_affin_bank_qr: 'Affin Bank QR',
  offline_waste: 'Waste',
  offline_marketing: 'Marketing',
  offline_credit_card: 'Credit Card',
  offline_offline_qris_bni: 'Offline QRIS BNI',
  offline_bank_transfer: 'Bank Transfer',
  offline_ocbc: 'OCBC',
  offline_tazte: 'Tazte',
  'offline_grabfood_dine-in': 'GrabFood Dine-In',
  offline_bar_infusion: 'Bar Infusion',
  offline_complimentary: 'Complimentary',
  offline_city_ledger: 'City Ledger',
  offline_family_meal: 'Family Meal',
  offline_ali_pay: 'Alipay',
  offline_onepay: 'OnePay',
  offline_hq_ent: 'HQ Entertainment',
  offline_offline_qris_bri: 'Offline QRIS BRI',
  offline_offline_qr_agro_bank: 'Agro Bank QR',
  offline_offline_qr_oc: 'QR OC',
  offline_piutang: 'Piutang',
  offline_cash_by_kiosk: 'Cash by Kiosk',
  offline_payment_by_kiosk: 'Payment by Kiosk',
  offline_qr_pay_at_stall: 'QR Pay at Stall',
  offline_cashcentral_payment: 'Cash Central Payment',
  offline_central_cashier_payment: 'Central Cashier Payment',
}

/**
 * Apart from the other offline ways because a bill prints these names unchanged, while it cuts the
 * word "Offline" out of the others. Both list their transaction IDs.
 */
const offlineCards = {
  offline_mastercard: 'Master Card',
  offline_visa: 'Visa Card',
  offline_american_express: 'American Express',
  offline_edc_bca: 'EDC BCA',
  offline_edc_cimb_niaga: 'EDC CIMB Niaga',
  offline_edc_bri: 'EDC BRI',
  offline_edc_mandiri: 'EDC Mandiri',
  offline_edc_other: 'Other EDC',
  offline_edc_bni: 'EDC BNI',
  offline_debit_card: 'Debit Card',
}

/**
 * The bill's rows have no case for this group, so a payment by such a key prints nothing there.
 * Its name can still be looked up.
 */
const refundsOnly = { offline_citibank: 'Citibank' }

/**
 * Has to stand below the tables: they are constants, and reading one before its own line has run
 * throws an error. If two tables held the same key, the later spread would win the name, while the
 * group would still come from the first group that holds the key.
 */
const config = new PaymentConfig({
  ...cash,
  ...onlineWallets,
  ...onlineCards,
  ...onlineBanking,
  ...offlineMethods,
  ...offlineCards,
  ...refundsOnly,
})

/**
 * Worked out once at load, as the tables don't change. The type asks for an entry for each group,
 * so one that is added without its keys fails the type check. The keys come from the tables merged
 * above, so each of them has a name in `config.pmt`, which `getPmtMethods` relies on.
 */
const keysOf: Readonly<Record<PaymentGroup, readonly string[]>> = {
  [PaymentGroup.CASH]: Object.keys(cash),
  [PaymentGroup.ONLINE_WALLET]: config.getOnlineWalletList(),
  [PaymentGroup.ONLINE_CARD]: config.getCreditCardList(),
  [PaymentGroup.ONLINE_BANKING]: config.getNetbankingList(),
  [PaymentGroup.OFFLINE_METHOD]: config.getOfflineWalletList(),
  [PaymentGroup.OFFLINE_CARD]: config.getOfflineCreditCardList(),
  [PaymentGroup.REFUND_ONLY]: config.getOfflineRefundOnlyList(),
}
