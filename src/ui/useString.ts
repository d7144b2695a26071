import { string } from '../i18n'
import { useAppSelector } from '../store'

/** The text lookup for a component that follows the language by itself, however its parent is drawn. */
export function useString(): typeof string {
  useAppSelector(({ user }) => user.language)
  return string
}
