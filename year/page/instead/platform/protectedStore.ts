import { machine } from '../../machine'
import { textStore } from './storage'

export const protectedStore = textStore<string>(machine.disk.secret)
