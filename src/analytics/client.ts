import { Config } from '../common/config'
import { log } from '../common/log'
import { nowInSeconds } from '../common/clock'
import { throughHost } from '../platform/host'

export type Properties = Readonly<Record<string, unknown>>

let identified: Properties = {}

/** A client of the deployment's event-analytics service. It sends in the background and never fails its caller. */
export function getJitsuClient() {
  const send = (event_type: string, properties: Properties) => {
    const event = { ...properties, event_type, event_id: crypto.randomUUID(), utc_time: nowInSeconds(), user: identified }
    fetch(throughHost(`${Config.trackingHost.replace(/\/$/, '')}/api/v1/event`), {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'x-auth-token': Config.jitsuKey },
      body: JSON.stringify(event),
      keepalive: true,
    }).catch((cause) => log('Analytics are not reachable', cause))
  }
  return {
    identify(user: Properties): void {
      identified = user
      send('user_identify', {})
    },
    track: send,
  }
}
