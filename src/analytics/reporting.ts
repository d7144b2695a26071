import { Config } from '../common/config'
import { crashReporter } from '../platform/crashReporter'
import { navigation } from '../platform/navigation'
import { jitsuScreen } from '.'

let isStarted = false

/** Crash reports and screen views, from the first screen that asks for them to the end of the run. */
export function startReporting(): void {
  if (isStarted) return
  isStarted = true
  crashReporter.start({
    dsn: Config.sentryDSN,
    environment: Config.environment,
    tracesSampleRate: 1,
    ignoreErrors: ['Non-Error exception captured'],
  })
  navigation.onAppear(({ componentName }) => jitsuScreen(componentName))
}
