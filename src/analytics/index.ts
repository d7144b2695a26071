import { Config } from '../common/config'
import { reportOf } from '../common/failure'
import { getJitsuClient } from './client'

export { getJitsuClient } from './client'
export { JITSU_EVENTS } from './events'

/** Tells the analytics service whose events follow. */
export function jitsuIdentify(identity: { id: unknown; anonymous_id: string }): void {
  if (isOn()) getJitsuClient().identify(identity)
}

/** Sends a named event. A failure may be handed over as it is: only its harmless parts are sent. */
export function jitsuEvent(name: string, properties: object = {}): void {
  if (isOn()) getJitsuClient().track(name, properties)
}

/** For the events whose properties are the failure itself. */
export const jitsuFailure = (name: string, failure: unknown): void => jitsuEvent(name, reportOf(failure))

/** For those that carry it as JSON text; an error's own JSON text is "{}". */
export const failureText = (failure: unknown): string => JSON.stringify(reportOf(failure))

/** The service takes a screen view as an event with the screen's name. */
export const jitsuScreen = jitsuEvent

const isOn = () => Config.environment === 'production'
