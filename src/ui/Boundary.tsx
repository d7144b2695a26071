import { Component, type ReactNode } from 'react'

interface BoundaryProps {
  /** False once what is in here has been closed: the next opening begins afresh. */
  isOpen?: boolean
  /** Stays in the place of what has failed. Without it that is drawn anew, and left out if it fails again at once. */
  fallback?: ReactNode
  onFail(error: unknown): void
  children?: ReactNode
}

interface State {
  hasFailed: boolean
  wasOpen?: boolean
}

const atOnce = 1000

/** What fails in here, drawing or closing, takes nothing else with it. */
export class Boundary extends Component<BoundaryProps, State> {
  override state: State = { hasFailed: false }
  private failedAt = -Infinity

  static getDerivedStateFromError = () => ({ hasFailed: true })
  static getDerivedStateFromProps = ({ isOpen }: BoundaryProps, { hasFailed, wasOpen }: State): State => ({
    hasFailed: hasFailed && !(wasOpen && !isOpen),
    wasOpen: isOpen,
  })

  override componentDidCatch(error: unknown) {
    const isAgain = performance.now() - this.failedAt < atOnce
    this.failedAt = performance.now()
    this.props.onFail(error)
    if (!this.props.fallback && !isAgain) this.setState({ hasFailed: false })
  }

  override render() {
    return this.state.hasFailed ? this.props.fallback : this.props.children
  }
}
