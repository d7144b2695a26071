import { languageFor, type Language } from './languages'
import { EnglishStrings, IndonesianStrings, type TextKey } from './tables'

export { languageFor, type Language, type TextKey }

type Values = Readonly<Record<string, string | number | null | undefined>>

/** These have no entry: they show as they are spelled, in both languages. */
type Unlisted =
  | 'or'
  | 'delivery'
  | 'pickup'
  | 'addons'
  | 'orderDetails'
  | 'authenticationNeeded'
  | 'Hey!'
  | 'Cart'
  | 'totalBill'
  | 'settleBill'

const tables: Record<Language, typeof EnglishStrings> = { en: EnglishStrings, id: IndonesianStrings }

let language = 'en'
let table = EnglishStrings
const watchers = new Set<() => void>()

/** The text of a key in the current language, its "%{name}" placeholders filled from `values`. */
export const string: (key: TextKey | Unlisted, values?: Values) => string = stringE

/** The lookup itself, also for a name that comes from data, such as a fee's, and may have no entry. */
export function stringE(key: string | null | undefined, values: Values = {}): string {
  if (key == null) return ''
  const text = table.get(key) ?? EnglishStrings.get(key)
  return text === undefined ? guess(key) : fill(text, values)
}

export function setLanguage(code: string): void {
  language = code
  table = tables[languageFor(code)]
  for (const watcher of watchers) watcher()
}

/** Under `npm run dev` an edited text shows at once, on the screen that is open. */
import.meta.hot?.accept('./tables', (edited) => {
  if (!edited) return
  Object.assign(tables, { en: edited.EnglishStrings, id: edited.IndonesianStrings })
  const shown = language
  // Components draw their texts anew for another language only, so there is one for a moment.
  setLanguage('')
  queueMicrotask(() => setLanguage(shown))
})

export function watchLanguage(watcher: () => void): () => void {
  watchers.add(watcher)
  return () => void watchers.delete(watcher)
}

export const getLanguage = (): string => language

/** Fixed by the language the app starts in, which no table writes from right to left. */
export const isRTL = language.startsWith('ar')

function fill(text: string, values: Values): string {
  if (!text.includes('%{')) return text
  return text.replace(/%\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))
}

/**
 * Fee names and payment states come from data. A name with a point in it, such as "Serv. Charge", is
 * somebody's wording and stays as it is; any other unknown key is spelled out: "settleBill", "settle bill".
 */
function guess(key: string): string {
  if (key.includes('.')) return key
  return key
    .replaceAll('_', ' ')
    .replace(/([a-z])([A-Z])/g, (_, end: string, start: string) => `${end} ${start.toLowerCase()}`)
}
