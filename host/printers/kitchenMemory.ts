import type { DocketTag } from '../../src/common/hostCalls'
import { openJournal, type Journal } from './journal'
import { optionalNumber, readAs, tagShape } from './readSlip'

/** More than a busy day's. */
const newsRemembered = 5000

type News = Pick<DocketTag, 'dishes' | 'changes' | 'tells' | 'units' | 'printsAt' | 'printId' | 'isByHand'>

/** What each counter of the kitchen has heard of late, on paper or from staff. It outlives this program. */
export class KitchenMemory {
  /** What was ordered earlier the kitchen may have heard of without this program's knowledge. */
  readonly since: number
  /** A dish, or a change to one, and its counter, with the print that first brought them together. */
  private readonly prints = new Map<string, string>()
  private readonly printsByHand = new Set<string>()
  /** How many of a dish its counter is to make, after all that it has heard. */
  private readonly wanted = new Map<string, number>()
  private readonly journal: Journal

  constructor(file: string) {
    this.journal = openJournal(file, newsRemembered)
    const heard = this.journal.lines.map(readLine)
    // Earlier versions didn't note the time.
    this.since = heard.length ? (heard[0].notedAt ?? 0) : Date.now()
    for (const news of heard) this.remember(news)
  }

  /** Some servers don't say which dishes a docket asks for. Then its counter may have all of the order. */
  note({ orderId, isAskedFor, dishes = isAskedFor ? [orderId] : [], ...tag }: DocketTag) {
    const { changes, tells, units, printsAt, printId, isByHand } = tag
    const news: News = { dishes, changes, tells, units, printsAt, printId, isByHand }
    this.remember(news)
    this.journal.add(JSON.stringify({ ...news, notedAt: Date.now() }))
  }

  has(news: string, { printsAt }: DocketTag): boolean {
    return this.prints.has(`${printsAt}/${news}`)
  }

  /**
   * Staff print a docket again for one counter, and others get what its dishes send them a second time. Or they have
   * printed it by hand while the till that had accepted it was without its line.
   */
  isRepeat(tag: DocketTag): boolean {
    const { isAskedFor, changes, dishes = [], printsAt } = tag
    // Of a dish that comes back there is more to cook.
    if (changes !== undefined || dishes.length === 0) return false
    const isByHand = (dish: string) => this.printsByHand.has(this.prints.get(`${printsAt}/${dish}`)!)
    return dishes.every((dish) => this.hasFromOther(dish, tag) && (isAskedFor || isByHand(dish)))
  }

  /**
   * Whether nobody has to read of a change. Of two tills that accept a dish apart, the one whose docket came out may have
   * known of it. And what is to set a number right prints only if it does.
   */
  isOldNews(tag: DocketTag): boolean {
    const { changes, tells = [], units = [], left, printsAt } = tag
    if (changes === undefined) return false
    const isWrong = left !== undefined && this.wanted.get(`${printsAt}/${changes}`)! + units[0] !== left
    return isWrong || (tells.length > 0 && tells.every((change) => this.hasFromOther(change, tag)))
  }

  private hasFromOther(news: string, { printsAt, printId }: DocketTag): boolean {
    return ![undefined, printId].includes(this.prints.get(`${printsAt}/${news}`))
  }

  private remember({ dishes = [], changes, tells = [], units = [], printsAt, printId, isByHand }: News) {
    if (isByHand) this.printsByHand.add(printId)
    const at = (news: string) => `${printsAt}/${news}`
    for (const [place, dish] of (changes ? [changes] : dishes).entries()) {
      // Some print on several slips.
      if (this.prints.has(at(changes ? tells[0] : dish))) continue
      this.wanted.set(at(dish), Math.max(0, (this.wanted.get(at(dish)) ?? 0) + units[place]))
    }
    for (const news of [...dishes, ...tells]) if (!this.prints.has(at(news))) this.prints.set(at(news), printId)
    for (const known of [this.prints, this.wanted]) {
      for (const key of [...known.keys()].slice(0, -newsRemembered)) known.delete(key)
    }
  }
}

const lineShape = { ...tagShape, notedAt: optionalNumber }

/** A power cut may have left half a line. */
function readLine(line: string) {
  try {
    return readAs(lineShape, JSON.parse(line))
  } catch {
    return readAs(lineShape, null)
  }
}
