/** The tints that hold the screens together; many names below share one of them. An ink is dark enough to read. */
const blue = '#3377FF'
/**
 * Background of notices, of the selected table and of the revenue figure. A change here shows in
 * all of them at once.
 */
const blueTint = '#EDF3FF'
/**
 * Shared by the ticks and the cart's quantity. `success` is a different green with a value of its
 * own, so it doesn't follow this one.
 */
const green = '#34C759'
/**
 * For text on light ground, such as a refund that was given; `green` is lighter and harder to read
 * there.
 */
const greenInk = '#1A7F37'
/**
 * Not the same as '#EBFCDD', which the badge, the paid status and the completed order write out
 * for themselves.
 */
const greenTint = '#E6F8EA'
/**
 * For words such as a refund's error. `red`, `danger` and `errorBorder` have their own values and
 * stay as they are when this changes.
 */
const redInk = '#C62828'
/**
 * Marks the edge of warnings and of waiting prints. Text takes the darker `amberInk` instead.
 */
const amber = '#F2A40D'
/**
 * Stands behind guests' requests, the trophy and the star review, whose text repeats the value of
 * `amberInk`: change the two together.
 */
const amberTint = '#FFF3DD'
/**
 * Also the shadow and the restaurant's banner, so a lighter ink would lighten that banner too.
 * `textColor` is separate.
 */
const ink = '#1F2733'
/**
 * Besides borders, it fills what is inactive: a disabled voucher and the unfilled part of a
 * progress bar.
 */
const line = '#E3E9F1'
/**
 * The quiet ground of headers, footers, dishes and lists, a little darker than `white` so that
 * white cells stand out on it.
 */
const mist = '#F5F7FB'
/**
 * Used for popups, for the cells of waiting prints and for the container of a QR code.
 */
const white = '#FFFFFF'

/** Every colour of the app by its name. Eight digits end in the opacity. */
export const Colors = {
  // The widget kit's own
  ink,
  mist,
  line,
  lineStrong: '#D7D7D7',
  hint: '#767676',
  blueTint,
  blueInk: '#1F5AD6',
  greenTint,
  greenInk,
  amber,
  amberTint,
  amberInk: '#9C5C00',
  redTint: '#FFECEC',
  redInk,

  // Actions and accents
  primary: '#ECB449',
  primaryBlue: blue,
  btnBgColor: '#3366FF',
  posBlue: '#1890FF',
  darkBlue: '#1B3A7A',
  lightBlueColor: blueTint,
  radioBtnBorderSelectColor: blue,

  // Text
  textColor: '#333333',
  darkGray: '#666666',
  unSelectTextColor: '#999999',
  lightLead: '#999999',
  textInputLabelColor: '#333333',
  textInputPlaceholderColor: '#D7D7D7',

  // Surfaces and lines
  white,
  black: '#000000',
  transparent: 'transparent',
  headerFooterBg: mist,
  lightGrayColor: mist,
  popUpBackground: white,
  modalBackground: 'rgba(0,0,0,0.5)',
  backgroundLoaderColor: 'rgba(0,0,0,0.3)',
  shadowColor: ink,
  borderColor: line,
  greyLine: line,
  textInputBorderColor: '#DFDFDF',
  paymentListBorder: '#DFDFDF',
  disabledBackground: '#BDBDBD',
  voucherDisabled: line,
  progressUnfilledColor: line,

  // Good, careful, wrong
  success: '#62C316',
  successLight: 'rgba(98, 195, 22, 0.1)',
  successBorder: '#62C316',
  successGreenBorderColor: '#B7E4BF',
  successGreenDarkColor: greenInk,
  successGreenLightColor: greenTint,
  successGreenTickColor: green,
  successfulGreen: green,
  green,
  greenColor: green,
  lightGreen: greenTint,
  darkGreen: greenInk,
  warning: '#FFEFD1',
  warningLight: 'rgba(255, 239, 209,0.5)',
  warningBorder: amber,
  red: '#EE534E',
  errorBorder: '#DD4A4A',
  errorBackground: 'rgba(221, 74, 74, 0.1)',
  danger: '#E83F3F',
  dangerLight: 'rgba(232, 63, 63,0.2)',
  variantsDanger: redInk,
  statusCountTextColorRed: redInk,

  // Orders and dishes
  badgeBg: '#EBFCDD',
  badgeText: '#4BAE4F',
  dishBackground: mist,
  selectedTableCell: blueTint,
  cartQuantityGreen: green,
  newItemOrange: '#E98339',
  newItemLightOrange: '#FFF7EF',
  voidBackground: '#FFE0E0',
  voidSectionBorderColor: '#F44141',
  customerReqInfoBgColor: amberTint,
  cashCollectionInfoBgColor: greenTint,

  // Printers and waiting prints
  printStatusSuccessDark: '#4BAE4F',
  printStatusSuccessLight: '#4BAE4F0D',
  printStatusFailureDark: '#3377FF40',
  printStatusFailureLight: '#3377FF0D',
  delayPrintListBgColor: mist,
  delayPrintBorderLeftColor: amber,
  delayPrintCellBgColor: white,

  // Payments
  paymentStatusRed: '#FFECEC',
  paymentStatusRedDark: '#FF5050',
  lightRedColor: 'rgba(255, 80, 80, 0.15)',
  paymentStatusLightOrange: amberTint,
  orangeTextColor: '#FF8E14',
  orangeCircleColor: '#FCE7BF',
  paymentStatusLightGreen: '#EBFCDD',
  lightGreenColor: '#DCF1CA',
  paymentStatusYellowDark: '#F1B210',
  paymentStatusLightYellow: 'rgba(255, 189, 20, 0.1)',
  yellowTextColor: '#FFBD14',
  duitCloseBG: line,
  qrBG: mist,
  qrContainerBG: white,
  refundErrorMsg: redInk,
  refundGivenText: greenInk,

  // Notices and the day's achievements
  appUpdateBg: blueTint,
  infoBannerBgColor: blueTint,
  infoSubContainerBgColor: mist,
  restaurantBanner: ink,
  fmhBackground: mist,
  CampaignIamInterestedBgColor: '#FCC659',
  bgGreetingsColor: blueTint,
  bgTrophyColor: amberTint,
  orderCompleteBgColor: '#EBFCDD',
  orderCompleteTextColor: '#357D10',
  revenueEarnedBgColor: blueTint,
  revenueEarnedTextColor: '#1F5AD6',
  starReviwBgColor: amberTint,
  starReviewTextColor: '#9C5C00',
} as const
