/** Hands a number to whatever makes calls on this device. */
export function dialCall(phone: string): void {
  window.open(`tel:${phone}`, '_self')
}
