import { machine } from '../../machine'

export * from '../../../../src/platform/crashReporter'

export const crashReporter = {
  start() {},
  setUser() {},
  capture: (error: unknown) => machine.report(error),
}
