import { createSelector } from '@reduxjs/toolkit'
import type { MenuItem } from '../../database/schema'
import { getCompleteImageUrl } from '../../platform/images'
import type { RootState } from '../../store'

/** Gives the address of a dish's photo, where it has one and the restaurant wants photos shown. */
export const selectPhotos = createSelector(
  [
    ({ realmReducer }: RootState) => realmReducer.itemImageList,
    ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.nameid?.toLowerCase(),
    ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.settings?.global?.hide_order_image === 0,
  ],
  (images, nameid, showsPhotos) => {
    // Backwards, so that a dish's first picture is the one that stays.
    const files = new Map(showsPhotos ? images.toReversed().map(({ item_id, thumb_path }) => [item_id, thumb_path]) : [])
    return ({ id }: MenuItem) => getCompleteImageUrl(`menu_items/${nameid}/${id}/thumbnails/`, files.get(id) || null)
  },
)
