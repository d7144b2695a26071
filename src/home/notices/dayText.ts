import { now } from '../../common/clock'

/** The device's day as closed banners note it: "Fri Mar 01 2024". */
export const todayText = (): string => new Date(now()).toDateString()
