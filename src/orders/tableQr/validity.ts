import { AppConstants } from '../../common/appConstants'

export const units = {
  minutes: { title: 'minutes', seconds: 60, most: 999, least: 10, usual: '30', tooShort: 'minimumTimeMinutes' },
  hours: { title: 'HOURS', seconds: 3600, most: 99, least: 1, usual: '1', tooShort: 'minimumTimeHours' },
} as const

export type Unit = keyof typeof units

/** How long a table's code lets guests order, as it stands in the field. */
export interface Validity {
  qrDuration: string
  unit: Unit
}

interface Settings {
  qr_ordering_def_validity?: number | null
  qr_ordering_time_format?: string | null
}

/** The restaurant's own default, where it has one. */
export function getTimeFromSettings(settings: Settings | null | undefined): Validity | null {
  if (settings?.qr_ordering_def_validity == null) return null
  const unit = settings.qr_ordering_time_format === AppConstants.hours ? 'hours' : 'minutes'
  return { qrDuration: String(settings.qr_ordering_def_validity / units[unit].seconds), unit }
}

/** A default such as half an hour is shown as "0.5" hours, and is long enough. */
export const isLongEnough = ({ qrDuration, unit }: Validity): boolean => Number(qrDuration) > units[unit].least - 1

export const qrValidTime = ({ qrDuration, unit }: Validity, now: number): number =>
  now + Math.round(Number(qrDuration) * units[unit].seconds)
