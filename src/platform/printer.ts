import { callHost } from './host'

/** Puts the bytes of one slip on paper; the same id is printed once, however often it is handed over. */
export async function printBytes(id: string, address: string, bytes: readonly number[]): Promise<void> {
  const outcome = await callHost('printSlip', { id, address, bytes: inBase64(bytes) })
  if (!outcome.printed) throw new Error(outcome.error)
}

export const isBluetoothOn = (): Promise<boolean> => callHost('hasBluetooth', null)

export const isPrinterReachable = (address: string): Promise<boolean> => callHost('isPrinterReachable', { address })

function inBase64(bytes: readonly number[]): string {
  const text: string[] = []
  // Spreading a whole picture at once would overflow the stack.
  for (let at = 0; at < bytes.length; at += 8192) text.push(String.fromCharCode(...bytes.slice(at, at + 8192)))
  return btoa(text.join(''))
}
