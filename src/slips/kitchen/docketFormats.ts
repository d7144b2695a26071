import { PrintType } from '../constants'
import { getSettingVal, type SlipRestaurant } from '../printSettings'
import { portionsOf, type DocketLine } from './docket'

/** What the formats read of a docket; all else of it stays as it is. */
export interface FormattedDocket {
  readonly type?: string
  readonly items: readonly DocketLine[]
  /** The format that the docket's lines are in. */
  readonly code?: string
}

/** The dockets in the layout that the restaurant's kitchen works with; labels stay as they are. */
export function formatCounterObj<T extends FormattedDocket>(
  dockets: readonly T[],
  printType: number,
  restaurant: SlipRestaurant,
): T[] {
  const isOff = printType === PrintType.VOID || printType === PrintType.DECLINE
  const code = getSettingVal(restaurant, isOff ? 'void_format_code' : 'format_code')
  const isSeparate = getSettingVal(restaurant, isOff ? 'void_separate_docket' : 'separate_docket') > 0

  const reshape = formats.get(code)
  const formatted = dockets.map((docket) => {
    if (!reshape || docket.type !== 'counter') return docket
    return { ...docket, items: reshape(docket.items), ...(!isOff && { code }) }
  })
  return isSeparate ? separateAllDockets(formatted) : formatted
}

/** One docket for each line. */
function separateAllDockets<T extends FormattedDocket>(dockets: readonly T[]): T[] {
  return dockets.flatMap((docket) => docket.items.map((line) => ({ ...docket, items: [line] })))
}

type Lines = readonly DocketLine[]

const formats: ReadonlyMap<unknown, (lines: Lines) => Lines> = new Map([
  ['001', separateAddonsFromItem],
  ['002', separateItemsAndAddonsByQty],
  ['003', separateItemsOnlyByQty],
])

/** All dishes first, then all their add-ons. */
function separateAddonsFromItem(lines: Lines): Lines {
  const addons = lines.flatMap((line) => addonLines(line, line.measure ? 1 : line.qty))
  return [...lines.map(withoutAddons), ...addons]
}

/** Every single portion, followed by its add-ons. */
function separateItemsAndAddonsByQty(lines: Lines): Lines {
  return separateItemsOnlyByQty(lines).flatMap((line) => [
    withoutAddons(line),
    ...addonLines(line, line.measure ? 1 : line.qty),
  ])
}

/** Every single portion with its add-ons. */
function separateItemsOnlyByQty(lines: Lines): Lines {
  return lines.flatMap((line) => portionsOf(line, 1))
}

function withoutAddons(line: DocketLine): DocketLine {
  return { ...line, addon: '' }
}

function addonLines({ addon, strike, dish }: DocketLine, qty: DocketLine['qty']): DocketLine[] {
  const names = addon.split(',').map((name) => name.trim())
  return names.filter(Boolean).map((name) => ({ name, qty, addon: '', variant: '', note: '', strike, dish }))
}
