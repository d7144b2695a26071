import { useSyncExternalStore } from 'react'
import { getLanguage, string, watchLanguage } from '../i18n'

/** The text lookup for a component that follows the language by itself, however its parent is drawn. */
export function useString(): typeof string {
  useSyncExternalStore(watchLanguage, getLanguage, getLanguage)
  return string
}
