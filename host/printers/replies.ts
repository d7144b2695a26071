/**
 * What a printer says, told apart by the fixed bits of the first byte. Some messages go on: the bytes that follow
 * belong to them, whatever they look like.
 */
const messages = [
  /** XON and XOFF, which may also stand inside another message. */
  { name: 'goOn', mask: 0xff, bits: 0x11, follow: 0 },
  { name: 'pause', mask: 0xff, bits: 0x13, follow: 0 },
  { name: 'cleared', mask: 0xff, bits: 0x37, follow: 2 },
  { name: 'status', mask: 0x93, bits: 0x12, follow: 0 },
  /** Sent unasked by printers on which automatic status is switched on. */
  { name: 'report', mask: 0x93, bits: 0x10, follow: 3 },
  { name: 'done', mask: 0x90, bits: 0x00, follow: 0 },
] as const

export type Reply = (typeof messages)[number]['name']

/** Reads a printer's bytes one by one; gives the reply that a byte begins, or null. */
export function replyReader(): (byte: number) => Reply | null {
  let following = 0
  return (byte) => {
    const message = messages.find(({ mask, bits }) => (byte & mask) === bits)
    if (message?.name === 'goOn' || message?.name === 'pause') return message.name
    if (following > 0) {
      following--
      return null
    }
    following = message?.follow ?? 0
    return message?.name ?? null
  }
}
