import { machine } from '../../machine'

export * from '../../../../src/platform/host'

export const callHost = machine.callHost
export const hostTime = machine.hostTime
export const throughHost = machine.throughHost
export const fetchHost = (address: string, options?: RequestInit) => fetch(throughHost(address), options)
export const fetchService = fetchHost
export const renewCookie = async (): Promise<void> => {}
