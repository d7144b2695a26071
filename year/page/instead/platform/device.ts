import { machine } from '../../machine'

export const device = {
  platform: 'android' as const,
  appVersion: '1.0.0',
  brand: 'Android',
  model: 'Tablet',
  osVersion: '13',
  uniqueId: machine.id,
}
