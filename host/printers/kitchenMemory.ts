import { existsSync } from 'node:fs'
import type { DocketTag } from '../../src/common/hostCalls'
import { timeOfMaking, timeToNote } from '../ownFile'
import { openJournal, type Journal } from './journal'
import { optionalNumber, readAs, tagShape } from './readSlip'

/** More than a busy day's. */
const newsRemembered = 5000

type News = Pick<DocketTag, 'dishes' | 'gone' | 'changes' | 'tells' | 'units' | 'ordered' | 'printsAt' | 'printId'>

/** What a counter has heard of a dish. */
interface Heard {
  /** The print that first asked for some of it. */
  readonly print?: string
  readonly hasDocket: boolean
  /** How many are wanted by all that: less than none if two tills have called off the same. */
  readonly wanted: number
  /** How many it makes: it can leave out only what it has. */
  readonly cooks: number
  /** The changes that it knows of, each with the print that told of it, or none if that wasn't needed. */
  readonly changes: ReadonlyMap<string, string>
}

const nothing: Heard = { hasDocket: false, wanted: NaN, cooks: NaN, changes: new Map() }

/** What each counter of the kitchen has heard of late, on paper or from staff. It outlives this program. */
export class KitchenMemory {
  /** What was ordered earlier the kitchen may have heard of without this program's knowledge. */
  readonly since: number
  private readonly heard = new Map<string, Heard>()
  private readonly journal: Journal

  constructor(file: string) {
    const madeAt = existsSync(file) ? timeOfMaking(file) : Infinity
    this.journal = openJournal(file, newsRemembered)
    const lines = this.journal.lines.map(readLine)
    for (const line of lines) this.remember(line)
    const { notedAt = 0, since = 0 } = lines.at(-1) ?? {}
    // A copy that was put back doesn't know what has been printed since it was made.
    const isWhole = madeAt - notedAt <= timeToNote
    this.since = isWhole ? Math.max(since, lines[0].notedAt ?? 0) : Date.now()
    this.keep({})
  }

  note(tag: DocketTag) {
    const { gone, changes, tells, units, ordered, printsAt, printId } = tag
    const news: News = { dishes: askedFor(tag), gone, changes, tells, units, ordered, printsAt, printId }
    this.remember(news)
    this.keep(news)
  }

  /** Its docket won't print. The counter makes none of what is wanted by it, until something else asks for that. */
  noteUnread(tag: DocketTag) {
    this.note({ ...tag, dishes: [], gone: [...askedFor(tag), ...(tag.gone ?? [])] })
  }

  /** Whether the counter has the docket of a dish. */
  has(dish: string, { printsAt }: DocketTag): boolean {
    return this.of(dish, printsAt).hasDocket
  }

  /**
   * Staff print a docket again for one counter, and others get what its dishes send them a second time. Or the till that
   * had accepted them was without its line meanwhile, and the counter may have read only that some have come back.
   */
  isRepeat({ isAskedFor, changes, dishes = [], printsAt, printId }: DocketTag): boolean {
    // Of a dish that comes back there is more to cook.
    if (!isAskedFor || changes !== undefined) return false
    return dishes.some((dish) => ![undefined, printId].includes(this.of(dish, printsAt).print))
  }

  /**
   * Whether nobody has to read of a change. Of two tills that accept a dish apart, the one whose docket came out may have
   * known of it. Or the counter makes the right number without it, as two tills have called off the same.
   */
  isOldNews({ changes, tells = [], units = [], ordered, printsAt, printId }: DocketTag): boolean {
    if (changes === undefined) return false
    const heard = this.of(changes, printsAt, ordered)
    const known = tells.map((change) => heard.changes.get(change))
    // Some print on several slips.
    if (known.includes(printId)) return false
    return isRightWithout(heard, units[0]) || (known.length > 0 && !known.includes(undefined))
  }

  /** Unless a docket says how many it makes, a counter has what was ordered. */
  private of(dish: string, printsAt: string, ordered = NaN): Heard {
    const heard = this.heard.get(`${printsAt}/${dish}`) ?? nothing
    return isNaN(heard.wanted) ? { ...heard, wanted: ordered, cooks: ordered } : heard
  }

  private set(dish: string, printsAt: string, news: Partial<Heard>) {
    this.heard.set(`${printsAt}/${dish}`, { ...this.of(dish, printsAt), ...news })
  }

  private remember(news: News) {
    if (news.changes === undefined) this.goByDocket(news)
    else this.goByChange(news.changes, news)
    for (const key of [...this.heard.keys()].slice(0, -newsRemembered)) this.heard.delete(key)
  }

  /** Whoever goes by a docket forgets what was before, also what its till didn't know of. */
  private goByDocket({ dishes = [], gone = [], tells, units = [], printsAt, printId }: News) {
    const told = new Map(tells?.map((change) => [change, printId]))
    for (const [place, dish] of dishes.entries()) {
      const { print = printId, changes } = this.of(dish, printsAt)
      const wanted = units[place] ?? NaN
      this.set(dish, printsAt, { print, hasDocket: true, wanted, cooks: wanted, changes: tells ? told : changes })
    }
    // Nobody learns that a dish is off because it isn't there.
    const isNew = (dish: string) => this.of(dish, printsAt).print === undefined
    for (const [place, dish] of gone.entries()) {
      const wanted = units[dishes.length + place] ?? 0
      if (isNew(dish)) this.set(dish, printsAt, { hasDocket: true, wanted, cooks: 0, changes: told })
    }
  }

  private goByChange(dish: string, { tells, units = [], ordered, printsAt, printId }: News) {
    const heard = this.of(dish, printsAt, ordered)
    if (tells?.some((change) => heard.changes.has(change))) return
    const isRight = isRightWithout(heard, units[0])
    this.set(dish, printsAt, {
      print: heard.print ?? (units[0] > 0 && !isRight ? printId : undefined),
      // Without a name it may be one that was noted before.
      wanted: tells ? heard.wanted + units[0] : NaN,
      cooks: isRight ? heard.cooks : Math.max(0, heard.cooks + units[0]),
      changes: new Map([...heard.changes, ...(tells ?? []).map((change) => [change, isRight ? '' : printId] as const)]),
    })
  }

  private keep(news: Partial<News>) {
    this.journal.add(JSON.stringify({ ...news, since: this.since, notedAt: Date.now() }))
  }
}

/** Some servers don't say which dishes a docket asks for. Then its counter may have all of the order. */
export const askedFor = ({ orderId, isAskedFor, dishes = isAskedFor ? [orderId] : [] }: DocketTag): readonly string[] =>
  dishes

function isRightWithout({ wanted, cooks }: Heard, units: number): boolean {
  const right = Math.max(0, wanted + units)
  return units < 0 ? cooks <= right : cooks >= right
}

const lineShape = { ...tagShape, since: optionalNumber, notedAt: optionalNumber }

/** A power cut may have left half a line. */
function readLine(line: string) {
  try {
    return readAs(lineShape, JSON.parse(line))
  } catch {
    return readAs(lineShape, null)
  }
}
