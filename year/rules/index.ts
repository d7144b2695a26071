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

/**
 * Once an old copy of the server's data was put back: an order that still runs is there, but the shift in which some of
 * its money went back may be lost for good.
 */
const notAfterALoss: readonly Sentence[] = ['givesBackOnce']

export interface Fault {
  sentence: Sentence
  record: string
}

export async function findFaults(restaurant: Restaurant, notYet: readonly Sentence[] = []): Promise<Fault[]> {
  const books: Books = await bookOf(restaurant)
  const except = restaurant.hasLostRecords ? [...notYet, ...notAfterALoss] : notYet
  const due = (Object.keys(sentences) as Sentence[]).filter((sentence) => !except.includes(sentence))
  return due.flatMap((sentence) => sentences[sentence](books).map((record) => ({ sentence, record })))
}
