/**
 * All that screens ask the database for. Each function fills its command's fields and then raises its flag; the job
 * runs when the handler has returned, and what it stores comes back through the store. Where a screen must
 * wait, the function answers whether it was stored.
 */
export * from './cart'
export * from './orders'
export * from './payments'
export * from './staff'
export type * from './terms'
