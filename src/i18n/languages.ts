/** The languages that there are texts in. Whoever adds one is led by the compiler to all that depends on it. */
export type Language = 'en' | 'id'

/** Pages of the back office may name a language that the app doesn't have. */
export const languageFor = (code: unknown): Language => (code === 'id' ? 'id' : 'en')
