import type { ComponentType } from 'react'
import type { TextKey } from '../../i18n'
import type { AppStore, RootState } from '../../store'
import type { IconName } from '../../ui'

/** A way to pay beside cash and the restaurant's configured methods. */
export interface Way {
  title(): string
  icon: IconName
  color: string
  /** In place of the chevron at the end of its row. */
  endIcon?: IconName
  /** A row above or below the configured methods, or the first of their tiles; nothing while it isn't offered. */
  place(state: RootState): Place | null
  /** Its row stays while a category of methods is open. */
  isAlwaysInSight?: boolean
  /** Without a network its row answers with this, and starts nothing. */
  offlineTooltip?: TextKey
  /** Without a network it is off, and says this. */
  offlineReason?(state: RootState): TextKey | null
  select?(store: AppStore): void
  /** What takes the place of the whole panel, under the way's own row, once it is chosen. */
  View?: ComponentType<{ onClose(): void }>
}

export type Place = 'above' | 'tile' | 'below'
