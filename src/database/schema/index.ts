import { order_billing } from './bills'
import { oc } from './carts'
import { order_detail } from './orders'
import { rd } from './restaurant'

export * from './kinds'
export * from './bills'
export * from './carts'
export * from './orders'
export * from './restaurant'
export * from './settings'

/** Every collection that device sync keeps; embedded types come with their owners. */
export const SyncedSchemas = [order_detail, order_billing, oc, rd] as const
