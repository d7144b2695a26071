import type { ReactNode } from 'react'
import { tellFailure } from '../platform/tellFailure'
import { Boundary } from './Boundary'

interface PopupBoundaryProps {
  isOpen: boolean
  close(): void
  children: ReactNode
}

/** A popup that fails closes and staff are told; the screen beneath it goes on. */
export function PopupBoundary({ isOpen, close, children }: PopupBoundaryProps) {
  const onFail = (error: unknown) => {
    tellFailure('A popup failed', error)
    close()
  }
  return (
    <Boundary isOpen={isOpen} onFail={onFail}>
      {children}
    </Boundary>
  )
}
