/** The tags of printer markup and how many characters fit on a line. */

export const paper80 = 72

/** Stored settings hold the width as a number or as its text. */
export type PaperWidth = number | string

/** The part of the logged-in user's details that printing reads. */
export interface PrintUserDetails {
  restaurant_settings?: { print?: { p_width?: PaperWidth; font_size?: string; inst_font?: string } | null } | null
}

export function getPrinterWith(fontSize: string | undefined, paperWidth: PaperWidth): number {
  return Number(paperWidth) / (fontSize === 'l' ? 3 : 1.5)
}

export function getPrinterWidth(user: PrintUserDetails | null | undefined): number {
  return Number(user?.restaurant_settings?.print?.p_width) || paper80
}

export function getPrintWidthFromPrintDict(
  record: { p_width?: PaperWidth; pr_width?: PaperWidth },
  user: PrintUserDetails | null | undefined,
): number {
  return Number(record.p_width) || Number(record.pr_width) || getPrinterWidth(user)
}

export function getItemFontType(user: PrintUserDetails | null | undefined): string {
  return user?.restaurant_settings?.print?.font_size || 's'
}

export function getInstructionFontType(user: PrintUserDetails | null | undefined): string {
  return user?.restaurant_settings?.print?.inst_font || 's'
}

export function setItemFont(fontSize: string | undefined): string {
  if (fontSize === 'l') return '{H3}'
  return fontSize === 'm' ? '{H2}' : ''
}
export const setInstructionFont = setItemFont

export function setFontType(fontType: string | undefined): string {
  return fontType === 'b' ? '{B}' : ''
}

export function setTextAlignment(alignment: string | undefined): string {
  if (alignment === 'r') return '{R}'
  return alignment === 'c' ? '{C}' : ''
}
