import type { Restaurant } from '../restaurant'
import { billsAddUp } from './bills'
import { bookOf, type Books } from './books'
import { cashBelongsToShifts, givesBackOnce } from './cash'
import { kitchenHears } from './kitchen'
import { numbersDiffer } from './numbers'
import { chargesWhatIsDue, paysOnce, tellsWhatGoesBack } from './payments'
import { promotionsKeepTerms } from './promotions'
import { sameRecords } from './records'
import { staysInSight } from './sight'
import { slipsAddUp } from './slips'

/** What must hold at every quiet moment. Each sentence is a function that names the records which break it. */
const sentences = {
  sameRecords,
  billsAddUp,
  staysInSight,
  cashBelongsToShifts,
  givesBackOnce,
  kitchenHears,
  chargesWhatIsDue,
  paysOnce,
  tellsWhatGoesBack,
  promotionsKeepTerms,
  slipsAddUp,
  numbersDiffer,
}
export type Sentence = keyof typeof sentences

/** What an old copy of the server's data has taken away nobody knows any more. Then only these can still hold. */
const holdAfterALoss: readonly Sentence[] = [
  'sameRecords',
  'billsAddUp',
  'cashBelongsToShifts',
  'paysOnce',
  'promotionsKeepTerms',
]

export interface Fault {
  sentence: Sentence
  record: string
}

export async function findFaults(restaurant: Restaurant, notYet: readonly Sentence[] = []): Promise<Fault[]> {
  const books: Books = await bookOf(restaurant)
  const all = restaurant.hasLostRecords ? holdAfterALoss : (Object.keys(sentences) as Sentence[])
  const due = all.filter((sentence) => !notYet.includes(sentence))
  return due.flatMap((sentence) => sentences[sentence](books).map((record) => ({ sentence, record })))
}
