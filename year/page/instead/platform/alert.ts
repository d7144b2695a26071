import { machine } from '../../machine'

export * from '../../../../src/platform/alert'

export const showAlert = (title: string, message: string): void => machine.tell(`${title} ${message}`)
