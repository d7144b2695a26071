import { useWindowDimensions } from 'react-native'
import { isTablet, u } from '../common/theme'

/** Whether a panel fits beside a screen's main part: not on a phone, and not on a tablet held upright. */
export const useIsWide = (): boolean => useWindowDimensions().width >= u(1000) && isTablet

export const useIsUprightTablet = (): boolean => !useIsWide() && isTablet
