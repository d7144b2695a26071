import type { Chance } from '../../backend/sample/random'
import type { Till } from '../page/app'

/**
 * What staff do at a till, as its screens offer it at that moment. At each `yield` its form stays open while others act;
 * whoever comes next to this till goes on with it. What it is done to comes from what the till shows, by chance: a
 * history stays valid when other steps are taken out of it.
 */
export type Step = (till: Till, chance: Chance) => Doing | Promise<void> | void
export type Doing = AsyncGenerator<void, void>
