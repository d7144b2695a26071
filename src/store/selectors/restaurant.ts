import type { RootState } from '../rootReducer'

export const selectCountry = ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.country_code ?? undefined

/** The sign before an amount: "RM", "Rp". */
export const selectCurrency = ({ realmReducer }: RootState): string => realmReducer.restaurantDetail?.curr_sym ?? ''

/** A screen picks the one setting that it shows inside its selector, and so redraws for no other. */
export const selectGlobalSettings = ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.settings?.global
