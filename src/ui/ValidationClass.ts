/*
 * Checks form values against rule strings and collects a message for each failure. `validate`
 * splits the rules of an entry, `validateData` finds the method for a rule name in `checks`, and
 * that method hands its verdict to `expect`. A failed verdict becomes a message, picked from
 * `texts` by language and then by rule, and is pushed to `errors`. `validate` starts that list
 * anew, whereas a check called directly adds to the list of the last run.
 */
import { languageFor, type Language } from '../i18n'

export interface ValidationEntry {
  /** The field's current text. */
  field: string
  /** What the messages call the field. */
  name: string
  /** Rules with their arguments, such as "required|max:20". */
  rules: string
  lang?: string
}

/**
 * Taken from the keys of `checks`, so a rule added there is known to the types at once.
 */
type Rule = keyof typeof checks
type Lang = string | undefined

/** Checks the fields of a form by short rules and says, in English or Indonesian, which of them fail. */
export class ValidationClass {
  /** The messages of the last check. */
  errors: string[] = []

  /** Every rule of every field is checked; the messages come in the order of the rules. */
  validate(entries: readonly ValidationEntry[]): string[] {
    // A new array rather than an emptied one: the list that an earlier call returned stays as it
    // was.
    this.errors = []
    for (const { field, name, rules, lang } of entries) {
      for (const rule of rules.split('|')) {
        // "max:20" gives "max" and "20"; "required" has no colon and leaves `argument` undefined.
        // The trim allows spaces around the "|" but not before the colon.
        const [ruleName, argument] = rule.trim().split(':')
        // The value is trimmed first, so a text of nothing but spaces fails `required`, and outer
        // spaces don't count towards `max` or `min`.
        this.validateData(field.trim(), name, lang, ruleName, argument)
      }
    }
    return this.errors
  }

  messages(name: string, lang: Lang, rule: Rule, argument = ''): string {
    return texts[languageFor(lang)][rule](name, argument)
  }

  validateData(value: string, name: string, lang: Lang, rule: string, argument?: string): void {
    // A name that is no key of `checks` is skipped without a message, and so is the empty name
    // that an empty `rules` yields. `hasOwn` also keeps inherited names such as "toString" from
    // being taken for rules.
    if (Object.hasOwn(checks, rule)) this[checks[rule as Rule]](value, name, lang, rule as Rule, argument)
  }

  fieldIsRequired(value: string, name: string, lang: Lang, rule: Rule): void {
    this.expect(value !== '', name, lang, rule)
  }

  fieldIsEmail(value: string, name: string, lang: Lang, rule: Rule): void {
    this.expect(/^[\w.-]+@([\w-]+\.)+[\w-]{2,4}$/.test(value), name, lang, rule)
  }

  fieldIsAlpha(value: string, name: string, lang: Lang, rule: Rule): void {
    this.expect(/^[a-zA-Z ]*$/.test(value), name, lang, rule)
  }

  /** A limit that is no number limits nothing: every comparison with it is false. */
  fieldMax(value: string, name: string, lang: Lang, rule: Rule, argument?: string): void {
    this.expect(!(value.length > limit(argument)), name, lang, rule, argument)
  }

  fieldMin(value: string, name: string, lang: Lang, rule: Rule, argument?: string): void {
    this.expect(!(value.length < limit(argument)), name, lang, rule, argument)
  }

  isNumeric(value: string, name: string, lang: Lang, rule: Rule): void {
    // Both tests are needed: `Number('')` is 0, so only `parseFloat` refuses an empty text, while
    // `parseFloat('12a')` is 12, so only `Number` refuses trailing letters.
    this.expect(!Number.isNaN(parseFloat(value)) && Number.isFinite(Number(value)), name, lang, rule)
  }

  noSpace(value: string, name: string, lang: Lang, rule: Rule): void {
    this.expect(!/\s/.test(value), name, lang, rule)
  }

  fieldMinWords(value: string, name: string, lang: Lang, rule: Rule, argument?: string): void {
    // Counts the pieces between single spaces: "nasi lemak" makes two, which passes "min_words:2"
    // and fails "min_words:3".
    this.expect(!(value.split(' ').length < limit(argument)), name, lang, rule, argument)
  }

  private expect(isValid: boolean, name: string, lang: Lang, rule: Rule, argument?: string): void {
    if (!isValid) this.errors.push(this.messages(name, lang, rule, argument))
  }
}

/** The one validator of the app. */
export const validator = new ValidationClass()

/**
 * Maps each rule name to the method that checks it. `as const` keeps the method names literal,
 * without which `this[...]` in `validateData` wouldn't type-check.
 */
const checks = {
  required: 'fieldIsRequired',
  email: 'fieldIsEmail',
  alpha: 'fieldIsAlpha',
  max: 'fieldMax',
  min: 'fieldMin',
  numeric: 'isNumeric',
  no_space: 'noSpace',
  min_words: 'fieldMinWords',
} as const

/**
 * A missing argument becomes an empty text and so NaN, which the comparisons in the checks let
 * pass.
 */
const limit = (argument = '') => parseInt(argument, 10)

/**
 * Has a text for every rule, so a rule added to `checks` compiles only once both languages have a
 * message for it.
 */
type Messages = Record<Rule, (name: string, argument: string) => string>

const english: Messages = {
  required: (name) => `${name} is required.`,
  email: (name) => `${name} must be a valid email address.`,
  alpha: (name) => `The ${name} should only consist of alphabetic characters.`,
  max: (name, most) => `The ${name} may not be greater than ${most} characters.`,
  min: (name, least) => `The ${name} must be at least ${least} characters.`,
  numeric: (name) => `The ${name} should only consist of numeric characters.`,
  no_space: (name) => `The ${name} should not have any space in between.`,
  min_words: (name, least) => `${name} must be of at least ${least} words.`,
}

const indonesian: Messages = {
  required: (name) => `${name} wajib diisi.`,
  email: (name) => `${name} harus berupa alamat email yang valid.`,
  alpha: (name) => `${name} hanya boleh terdiri dari karakter alfabet.`,
  max: (name, most) => `${name} tidak boleh lebih besar dari ${most} karakter.`,
  min: (name, least) => `${name} minimal harus ${least} karakter.`,
  numeric: (name) => `${name} hanya boleh terdiri dari karakter numerik.`,
  no_space: (name) => `${name} tidak boleh memiliki spasi di antaranya.`,
  min_words: (name, least) => `${name} harus terdiri dari setidaknya ${least} kata.`,
}

const texts: Record<Language, Messages> = { en: english, id: indonesian }
