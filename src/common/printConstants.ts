/** What print records, the restaurant's print settings and their readers agree on. Two names for one value are kept. */
export const PrintConstants = {
  // Type sizes, kinds of type and alignments
  k_small_font: 's',
  ksmall: 's',
  k_medium_font: 'm',
  kmedium: 'm',
  k_large_font: 'l',
  kLarge: 'l',
  bold: 'b',
  normal: '',
  kLeftAlign: 'l',
  kRightAlign: 'r',
  kCenterAlign: 'c',

  // On slips of the old format: the quantity after the dish's name, or before it
  k_item_left_align: 'L',
  k_item_right_align: 'R',

  // The setting `p_width` of 58 mm and of 80 mm paper, and how many small characters stand on a line of each
  k_pwidth_48MM: 48,
  k_p_width_72MM: 72,
  PRINTING_SIZE_58_MM: 32,
  PRINTING_SIZE_80_MM: 48,

  // Rows that are no text: a separator, the end of the slip, the logo, the partner's banner, the title of the pay code
  kLine: '_line_',
  kCut: '_cut_',
  kimg: '_img_',
  BOOST_KEY: '_boostimg_',
  kQrTitle: 'qrTitle',

  // Slips of the drawer and the end-of-day report, in the old format
  kCashPrinting: 'cash_Printing',
  kPrintEODReport: 'eod_report',
} as const
