/** What printers answer as it comes in, ahead of all that waits to be printed, and in the middle of a picture too. */
const requests = [
  { name: 'status', start: [0x10, 0x04], length: 3 },
  { name: 'pulse', start: [0x10, 0x14, 1], length: 5 },
  { name: 'clear', start: [0x10, 0x14, 8], length: 10 },
] as const

export type Request = (typeof requests)[number]['name']

/** Reads what comes in byte by byte; gives the request that a byte completes, or null. */
export function requestReader(): (byte: number) => Request | null {
  let begun: number[] = []
  return (byte) => {
    begun.push(byte)
    const request = requests.find(({ start }) => start.every((code, at) => code === (begun[at] ?? code)))
    if (!request) begun = byte === requests[0].start[0] ? [byte] : []
    if (request?.length !== begun.length) return null
    begun = []
    return request.name
  }
}
