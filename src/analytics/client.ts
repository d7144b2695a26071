import { nowInSeconds } from '../common/clock'
import { Config } from '../common/config'
import { log } from '../common/log'
import { fetchService } from '../platform/host'
import { withoutSecrets } from './withoutSecrets'

/** On a line that was cut, each event holds one of the browser's few connections in vain. */
const patience = 5000

let identified: object = {}

/** A client of the deployment's event-analytics service. It sends in the background and never fails its caller. */
export function getJitsuClient() {
  return {
    identify(user: object): void {
      identified = user
      void send('user_identify', {})
    },
    track(name: string, properties: object): void {
      void send(name, properties)
    },
  }
}

async function send(event_type: string, properties: object): Promise<void> {
  try {
    const about = { event_type, event_id: crypto.randomUUID(), utc_time: nowInSeconds(), user: identified }
    await fetchService(`${Config.trackingHost.replace(/\/$/, '')}/api/v1/event`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'x-auth-token': Config.jitsuKey },
      body: JSON.stringify({ ...(withoutSecrets(properties) as object), ...about }),
      keepalive: true,
      signal: AbortSignal.timeout(patience),
    })
  } catch (cause) {
    log(`The event ${event_type} was not sent`, cause)
  }
}
