import { createSelector } from '@reduxjs/toolkit'
import { useCallback } from 'react'
import { menuPrice } from '../../billing/dishes'
import type { MenuItem } from '../../database/schema'
import { getCompleteImageUrl } from '../../platform/images'
import { perMeasure } from '../../shared/priceTexts'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector, type RootState } from '../../store'
import { selectOrderType, selectPlatform } from '../../store/selectors/prices'
import { selectCountry, selectGlobalSettings } from '../../store/selectors/restaurant'
import { useString } from '../../ui'

/** What a dish's tile shows besides its name. */
export interface DishLabel {
  price: string
  /** The weight or volume that the price is for. */
  per: string
  photo: string | undefined
}

/** One function for all tiles, so that none of them has to watch the store. */
export function useDishLabels(): (dish: MenuItem) => DishLabel {
  const openPrice = useString()('openPrice')
  const money = useMoney()
  const country = useAppSelector(selectCountry)
  const photoOf = useAppSelector(selectPhotos)
  const platform = useAppSelector(selectPlatform)
  const order_type = useAppSelector(selectOrderType)
  return useCallback(
    (dish) => ({
      price: dish.open_price ? openPrice : money(menuPrice(dish, { platform, order_type })),
      per: dish.open_price ? '' : perMeasure(dish, country),
      photo: photoOf(dish),
    }),
    [openPrice, money, country, photoOf, platform, order_type],
  )
}

/** Gives the address of a dish's photo, where it has one and the restaurant wants photos shown. */
const selectPhotos = createSelector(
  [
    ({ realmReducer }: RootState) => realmReducer.itemImageList,
    ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.nameid?.toLowerCase(),
    (state: RootState) => selectGlobalSettings(state)?.hide_order_image === 0,
  ],
  (images, nameid, showsPhotos) => {
    // Backwards, so that a dish's first picture is the one that stays.
    const files = new Map(showsPhotos ? images.toReversed().map((each) => [each.item_id, each.thumb_path]) : [])
    return ({ id }: MenuItem) => getCompleteImageUrl(`menu_items/${nameid}/${id}/thumbnails/`, files.get(id) || null)
  },
)
