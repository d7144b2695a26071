import { accessTexts } from './texts/access'
import { cashTexts } from './texts/cash'
import { homeTexts } from './texts/home'
import { orderingTexts } from './texts/ordering'
import { ordersTexts } from './texts/orders'
import { paymentsTexts } from './texts/payments'
import { printingTexts } from './texts/printing'
import { sharedTexts } from './texts/shared'
import { spareTexts } from './texts/spare'
import { startupTexts } from './texts/startup'
import { webhostTexts } from './texts/webhost'

type Translations = Readonly<Record<string, readonly [english: string, indonesian: string]>>

export const areas = [
  sharedTexts,
  accessTexts,
  homeTexts,
  webhostTexts,
  printingTexts,
  ordersTexts,
  orderingTexts,
  paymentsTexts,
  cashTexts,
  spareTexts,
  startupTexts,
] satisfies Translations[]

type KeyOf<Area> = Area extends unknown ? keyof Area : never
export type TextKey = KeyOf<(typeof areas)[number]>

export const EnglishStrings = column(0)
export const IndonesianStrings = column(1)

function column(index: 0 | 1): ReadonlyMap<string, string> {
  const rows = areas.flatMap((area) => Object.entries<readonly [string, string]>(area))
  return new Map(rows.map(([key, texts]) => [key, texts[index]]))
}
