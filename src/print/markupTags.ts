import { PrintConstants } from '../common/printConstants'

/**
 * A slip as lines of text with a few tags: {B} bold, {U} underlined, {H1} to {H3} large, {C} centred, {R} to the right,
 * {<>} between a left and a right part, {QR[content:size]} a code.
 */
export type PrinterMarkup = string

/** Stored settings hold the width as a number or as its text. */
export type PaperWidth = number | string

/** The part of the logged-in user's details that printing reads. */
export interface PrintUserDetails {
  restaurant_settings?: { print?: { p_width?: PaperWidth; font_size?: string; inst_font?: string } | null } | null
}

export function getPrinterWith(fontSize: string | undefined, paperWidth: PaperWidth): number {
  return Number(paperWidth) / (fontSize === PrintConstants.k_large_font ? 3 : 1.5)
}

export function getPrinterWidth(user: PrintUserDetails | null | undefined): number {
  return Number(user?.restaurant_settings?.print?.p_width) || PrintConstants.k_p_width_72MM
}

export function getPrintWidthFromPrintDict(
  record: { p_width?: PaperWidth; pr_width?: PaperWidth },
  user: PrintUserDetails | null | undefined,
): number {
  return Number(record.p_width) || Number(record.pr_width) || getPrinterWidth(user)
}

export function getItemFontType(user: PrintUserDetails | null | undefined): string {
  return user?.restaurant_settings?.print?.font_size || PrintConstants.k_small_font
}

export function getInstructionFontType(user: PrintUserDetails | null | undefined): string {
  return user?.restaurant_settings?.print?.inst_font || PrintConstants.k_small_font
}

export function setItemFont(fontSize: string | undefined): PrinterMarkup {
  if (fontSize === PrintConstants.k_large_font) return '{H3}'
  return fontSize === PrintConstants.k_medium_font ? '{H2}' : ''
}
export const setInstructionFont = setItemFont

export function setFontType(fontType: string | undefined): PrinterMarkup {
  return fontType === PrintConstants.bold ? '{B}' : ''
}

export function setTextAlignment(alignment: string | undefined): PrinterMarkup {
  if (alignment === PrintConstants.kRightAlign) return '{R}'
  return alignment === PrintConstants.kCenterAlign ? '{C}' : ''
}
