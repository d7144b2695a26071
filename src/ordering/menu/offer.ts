import { createSelector, lruMemoize } from '@reduxjs/toolkit'
import { openItemStatus } from '../../billing/dishes'
import { nowInSeconds } from '../../common/clock'
import { isSubCategoryAvailable } from '../../common/orderLookups'
import { staticCategoryColorsList } from '../../common/restaurantTables'
import type { Category, MenuItem, Restaurant } from '../../database/schema'
import type { RootState } from '../../store'
import { selectShowsItemCode, shownName } from '../../store/selectors/dishNames'
import { selectOrderType } from '../../store/selectors/prices'
import { checkIsAvailable, isDue } from '../availability'

/** A dish as the menu browser lists it. */
export interface Listing {
  item: MenuItem
  name: string
  /** The name as the search compares it. */
  lowerCaseName: string
}

export interface Shelf {
  category: Category
  colour: string
  dishes: readonly Listing[]
}

/** What can be sold just now, each list in the menu's order. */
export interface Offer {
  shelves: readonly Shelf[]
  /** Also those whose category is not shown: the search finds them. */
  dishes: readonly Listing[]
  /** Dishes that were typed in at the counter before. */
  openItems: readonly Listing[]
}

const onSale: unknown[] = [1, 8]
const onSaleAsOpenItem: unknown[] = [1, openItemStatus]

const keepLast = { memoize: lruMemoize, argsMemoize: lruMemoize }

/** Sorting and naming are the costly part, and only the back office changes them. */
const selectListings = createSelector(
  [({ realmReducer }: RootState) => realmReducer.menuItemsList, selectShowsItemCode],
  (items, showsCode) =>
    items.toSorted(sortingFilter).map((item): Listing => {
      const name = shownName(item, showsCode)
      return { item, name, lowerCaseName: name.toLowerCase() }
    }),
  keepLast,
)

/** Worked out once per menu, order type and minute; the minute is what brings paused dishes back. */
export const selectOffer = createSelector(
  [
    selectListings,
    ({ realmReducer }: RootState) => realmReducer.categoryList,
    ({ realmReducer }: RootState) => realmReducer.subCategoryList,
    ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.open_items,
    selectOrderType,
    (_: RootState, minute: number) => minute,
  ],
  (listings, categories, subCategories, openItemPlace, orderType): Offer => {
    const now = nowInSeconds()
    const due = listings.filter(({ item }) => isDue(item, now))
    const sold = due.filter(({ item }) => onSale.includes(item.status) && checkIsAvailable(item.order_type, orderType))
    const open = new Set(subCategories.map(idOf).filter((id) => isSubCategoryAvailable(subCategories, id)))
    const dishes = sold.filter(({ item }) => open.has(item.subcategory_id))
    const stocked = new Set(sold.map(({ item }) => item.category_id))
    return {
      shelves: categories
        .filter(({ id }) => stocked.has(id))
        .sort(sortingFilter)
        .map((category, position) => ({
          category,
          colour: staticCategoryColorsList[position % staticCategoryColorsList.length],
          dishes: dishes.filter(({ item }) => item.category_id === category.id),
        })),
      dishes,
      openItems: due.filter(({ item }) => onSaleAsOpenItem.includes(item.status) && isOpenItem(item, openItemPlace)),
    }
  },
  keepLast,
)

/** The typed text is looked for as it is, whatever its case. */
export function matching(listings: readonly Listing[], typed: string): Listing[] {
  const wanted = typed.trim().toLowerCase()
  return listings.filter(({ lowerCaseName }) => lowerCaseName.includes(wanted))
}

/** Open items have a category and a sub-category of their own. */
export const isOpenItem = (item: MenuItem, place: Restaurant['open_items'] | undefined): boolean =>
  Boolean(place?.def_cat) && item.category_id === place?.def_cat && item.subcategory_id === place?.def_subcat

const idOf = ({ id }: { id: string | null }) => id

type Sorted = Pick<MenuItem, '_id' | 'priority'>

function sortingFilter(one: Sorted, other: Sorted): number {
  return (one.priority ?? 0) - (other.priority ?? 0) || one._id.localeCompare(other._id)
}
