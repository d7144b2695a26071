import { createSelector } from '@reduxjs/toolkit'
import { staticOrderType } from '../../common/restaurantTables'
import type { OrderTypeEntry } from '../records'
import type { RootState } from '../rootReducer'

/** Dine-in and takeaway, then every delivery platform of the restaurant. */
export const selectOrderTypeList = createSelector(
  [({ realmReducer }: RootState) => realmReducer.restaurantDetail?.offline_platforms],
  (platforms = []): readonly OrderTypeEntry[] => [...staticOrderType, ...platforms],
)
