import type { ReactNode } from 'react'
import { string } from '../i18n'
import { reportFailure } from '../platform/reportFailure'
import { restartApp } from '../platform/window'
import { Boundary } from './Boundary'
import { Notice } from './Notice'

/** Staff see a way on in place of a part of the app that fails to draw, and all that goes on beside it goes on. */
export function ScreenBoundary({ children }: { children: ReactNode }) {
  return (
    <Boundary fallback={<FailedScreen />} onFail={reportUndrawn}>
      {children}
    </Boundary>
  )
}

export const FailedScreen = () => (
  <Notice title={string('somethingWentWrong')} hint={string('tapToStartAgain')} onPress={restartApp} />
)

export const reportUndrawn = (error: unknown): void => reportFailure('A screen could not be drawn', error)
