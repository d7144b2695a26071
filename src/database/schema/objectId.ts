/**
 * Object ids: 12 bytes as 24 lower-case hexadecimal digits. The first four are the creation time in seconds, so ids
 * compare by age; the rest keeps them apart across devices.
 */
export function newObjectId(milliseconds: number): string {
  counter = (counter + 1) % 0x1000000
  return timePart(milliseconds) + thisProcess + hexadecimal(counter, 6)
}

/** The lowest id that a record created at this moment can have. Records created later have greater ones. */
export function objectIdAt(milliseconds: number): string {
  return timePart(milliseconds) + '0'.repeat(16)
}

/** When a record with this id was created. */
export const secondsOf = (id: string): number => Number.parseInt(id.slice(0, 8), 16)

const timePart = (milliseconds: number) => hexadecimal(Math.floor(milliseconds / 1000), 8)
const hexadecimal = (value: number, digits: number) => value.toString(16).padStart(digits, '0')

const random = crypto.getRandomValues(new Uint8Array(8))
const thisProcess = Array.from(random.subarray(0, 5), (byte) => hexadecimal(byte, 2)).join('')
let counter = (random[5] << 16) | (random[6] << 8) | random[7]
