import type { DocketTag, PrinterTrouble, SlipToPrint } from '../../src/common/hostCalls'

/** How each field of a record is read from whatever stands in its place. */
export type Shape<T> = { readonly [Field in keyof T]-?: (value: unknown) => T[Field] }

/**
 * Makes what a window or a file says of a slip what it has to be. One wrong field is no reason to keep a docket from the
 * kitchen, so it counts as not said.
 */
export function readAs<T>(shape: Shape<T>, value: unknown): T {
  const said = isRecord(value) ? value : {}
  const fields = Object.entries<(value: unknown) => unknown>(shape)
  return Object.fromEntries(fields.map(([field, read]) => [field, read(said[field])])) as T
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

export const text = (value: unknown): string => optionalText(value) ?? ''
export const texts = (value: unknown) => (Array.isArray(value) ? value.map(text) : undefined)
const numbers = (value: unknown) => (Array.isArray(value) ? value.map(Number) : undefined)
const optionalText = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? `${value}` : undefined
export const isTrue = (value: unknown): boolean => value === true
export const optionalNumber = (value: unknown) => (Number.isFinite(value) ? (value as number) : undefined)

/** The notes of what is on paper have a line for each slip. */
export const slipId = (value: unknown): string => text(value).replaceAll(/\s/g, ' ')

export const tagShape: Shape<DocketTag> = {
  orderId: text,
  itr: optionalNumber,
  counterId: optionalText,
  printId: text,
  isByHand: isTrue,
  isAskedFor: isTrue,
  isTold: isTrue,
  changes: optionalText,
  tells: texts,
  units: numbers,
  ordered: optionalNumber,
  docketSince: optionalNumber,
  printsAt: text,
  order: text,
  counter: text,
  device: text,
  dishes: texts,
  gone: texts,
  source: (value) => (isRecord(value) && isRecord(value.ask) ? { name: text(value.name), ask: value.ask } : undefined!),
}

export const docketTag = (value: unknown): DocketTag | undefined =>
  isRecord(value) ? readAs(tagShape, value) : undefined

export const slipShape: Shape<SlipToPrint> = {
  id: slipId,
  address: text,
  bytes: text,
  until: optionalNumber,
  docket: docketTag,
  isTest: isTrue,
}

const troubles: Readonly<Record<PrinterTrouble, true>> = {
  away: true,
  paper: true,
  cover: true,
  fault: true,
  address: true,
  host: true,
  late: true,
}
export const trouble = (value: unknown): PrinterTrouble =>
  Object.hasOwn(troubles, text(value)) ? (value as PrinterTrouble) : 'fault'
