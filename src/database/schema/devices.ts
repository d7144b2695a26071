import { collection, type RecordOf } from './kinds'

export type RestaurantDevice = RecordOf<typeof restaurant_device>

export const restaurant_device = collection('restaurant_device', {
  uid: 'string',
  udc: 'string', // begins every order number of the device
  restaurant_id: 'string',
  platform: 'string',
  platform_version: 'string',
  app_version: 'string',
  device_brand: 'string',
  device_model: 'string',
  last_active_time: 'double', // unix seconds
  created_at: 'date',
})
