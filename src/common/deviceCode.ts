/**
 * The code that a new device of the restaurant takes; its order numbers begin with it. Codes count in digits and
 * capital letters, and a deleted device's code may live on in order numbers. So many `others` may have one, too.
 */
export function nextDeviceCode(devices: readonly { readonly udc: string | null }[], others = 0): string {
  const codes = devices.map(({ udc }) => Number.parseInt(udc ?? '', 36) || 0)
  return (Math.max(devices.length, ...codes) + 1 + others).toString(36).toUpperCase()
}
