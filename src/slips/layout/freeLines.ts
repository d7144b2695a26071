import { getSettingVal, type SlipRestaurant } from '../printSettings'

/** Adds an address to the header lines, broken at commas to keep lines below `maxLength` where possible. */
export function separateAddress(lines: string[], address?: string | null, maxLength = 30): string[] {
  let line = ''
  const endLine = () => {
    if (line.trim()) lines.push(line.replace(/^ /, ''))
  }
  for (const piece of address?.split(',') ?? []) {
    if (piece.length + line.length < maxLength) {
      line = line ? `${line},${piece}` : piece
    } else {
      endLine()
      line = piece
    }
  }
  endLine()
  return lines
}

/** Adds the restaurant's closing lines to a slip's notes; a slip without notes stays without them. */
export function appendCounterFooter(notes: string[], restaurant: SlipRestaurant): string[] {
  const footer = getSettingVal(restaurant, 'counter_footer')
  if (notes.length && Array.isArray(footer)) notes.push(...footer.filter((line) => line?.trim()))
  return notes
}
