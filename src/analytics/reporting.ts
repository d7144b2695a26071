import { jitsuScreen } from '.'
import { Config } from '../common/config'
import { crashReporter } from '../platform/crashReporter'
import { navigation } from '../platform/navigation'

let isStarted = false
let areScreensFollowed = false

/** Crash reports, from the first screen that asks for them to the end of the run. */
export function startReporting(): void {
  if (isStarted) return
  isStarted = true
  crashReporter.start({
    dsn: Config.sentryDSN,
    environment: Config.environment,
    tracesSampleRate: 1,
    ignoreErrors: ['Non-Error exception captured'],
  })
}

/** Screen views are the log-in screen's to start: a run on a stored session sends none. */
export function startScreenViews(): void {
  if (areScreensFollowed) return
  areScreensFollowed = true
  navigation.onAppear(({ componentName }) => jitsuScreen(componentName))
}
