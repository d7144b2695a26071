import { FontSize, FontType, ForOrderType, KeyName, PrintSection, type SlipField, ToShow } from '../constants'

/**
 * How a slip shows one of its fields. A field with neither `show`, `o_type` nor `section` always stands in
 * the header; stored settings hold null for what the restaurant left open.
 */
export interface PrintFieldSetting {
  readonly name?: string | null
  readonly show?: number | null
  readonly section?: string | null
  readonly fs?: string | null
  readonly ft?: string | null
  /** Bits of `ForOrderType`: the orders whose slips show the field. */
  readonly o_type?: number | null
  readonly priority?: number | null
}

/** The fields of one kind of slip, in the order in which they are printed. */
export type FieldTable = {
  readonly [Field in SlipField]?: PrintFieldSetting | null
} & {
  /** Blank rows at the top of a docket. */
  readonly header_space?: number | null
}

export interface ConfigurablePrintSettings {
  readonly bill_receipt?: FieldTable | null
  readonly counter_receipt?: FieldTable | null
}

/** What a restaurant's slips look like until it sets up fields of its own. */
export const DefaultConfigurablePrintSettings = {
  bill_receipt: {
    [KeyName.ORDER_SEQ]: shown('ORDER NO', FontType.BOLD),
  },
  counter_receipt: {
    header_space: 1,
    [KeyName.COUNTER_NAME]: medium(FontType.BOLD),
    [KeyName.ORDERTYPE]: shown(undefined, FontType.BOLD),
    [KeyName.ORDER_SEQ]: shown('ORDER NO', FontType.BOLD),
    [KeyName.INVOICE]: shown('INVOICE NO'),
    [KeyName.PAX]: hidden('PAX'),
    [KeyName.DATE]: hidden('DATE'),
    [KeyName.DATETIME]: shown('BILL DATE'),
    [KeyName.TIME]: hidden('TIME'),
    [KeyName.TABLE]: shown('TABLE NO', FontType.BOLD),
    [KeyName.STAFF_NAME]: hidden('STAFF NAME'),
    [KeyName.CUSTOMER_NAME]: hidden('CUSTOMER NAME'),
    [KeyName.CUSTOMER_PHONE]: hidden('CUSTOMER PHONE'),
    [KeyName.NO_OF_ITEMS]: shown('NUMBER OF ITEMS'),
    [KeyName.ITEM_NAME]: medium(FontType.BOLD),
    [KeyName.VARIANT]: medium(),
    [KeyName.ADDON]: medium(),
    [KeyName.NOTES]: medium(),
    [KeyName.ALLERGIES]: medium(),
  },
} satisfies ConfigurablePrintSettings

function shown(name?: string, ft: FontType = FontType.NORMAL): PrintFieldSetting {
  const everywhere = { section: PrintSection.HEADER, o_type: ForOrderType.ALL, priority: 1 }
  return { ...(name && { name }), show: ToShow.SHOW, ...everywhere, ...medium(ft) }
}

function hidden(name: string): PrintFieldSetting {
  return { ...shown(name), show: ToShow.HIDE }
}

function medium(ft: FontType = FontType.NORMAL): PrintFieldSetting {
  return { fs: FontSize.MEDIUM, ft }
}
