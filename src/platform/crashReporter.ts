import * as service from '@sentry/browser'
import { reportOf } from '../common/failure'
import { deviceKey } from './deviceKey'
import { throughHost } from './host'

export type CrashReporterOptions = {
  dsn: string
  environment: string
  tracesSampleRate: number
  ignoreErrors: string[]
}

/** The crash-report service. Until it is started, and in a deployment without one, reports go nowhere. */
export const crashReporter = {
  start({ dsn, ...options }: CrashReporterOptions): void {
    if (!URL.canParse(dsn) || service.isInitialized()) return
    service.init({
      ...options,
      dsn,
      tunnel: throughHost(envelopeAddress(dsn)),
      transportOptions: { headers: deviceKey.asHeader() },
      // Left out are the trails of clicks, log lines and requests: they may hold a guest's data, a PIN or a token.
      integrations: [
        service.globalHandlersIntegration(),
        service.eventFiltersIntegration(),
        service.linkedErrorsIntegration(),
        service.dedupeIntegration(),
        service.browserTracingCoreIntegration({ instrumentNavigation: false }),
      ],
      defaultIntegrations: false,
    })
  },
  setUser(user: Record<string, unknown> | null): void {
    service.setUser(user)
  },
  /** Of what is no Error, a reply for example, only its harmless parts are reported. */
  capture(error: unknown): void {
    service.captureException(error instanceof Error ? error : new Error(JSON.stringify(reportOf(error))))
  },
}

function envelopeAddress(dsn: string): string {
  const { origin, pathname, username } = new URL(dsn)
  return `${origin}/api${pathname}/envelope/?sentry_key=${username}&sentry_version=7`
}
