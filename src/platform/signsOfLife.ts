const mostMissedPulses = 2

/** Of a page in a frame: nothing tells its window that it has crashed or hangs. */
export class SignsOfLife {
  private missedPulses = 0
  /** A question of the page's is open: until it is answered the page stands still. */
  private isAsking = false

  heard(): void {
    this.missedPulses = 0
  }

  heedQuestions(line: MessagePort): void {
    this.isAsking = false
    line.onmessage = ({ data }: MessageEvent<boolean>) => {
      this.isAsking = data
      this.heard()
    }
  }

  /** Asks for the next sign, which the page has until the next pulse to give. False when it has missed too many. */
  feelPulse(ask: () => void): boolean {
    if (this.isAsking) return true
    if (this.missedPulses++ >= mostMissedPulses) return false
    ask()
    return true
  }
}
