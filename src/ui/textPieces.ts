interface Piece {
  text: string
  isBold: boolean
}

/**
 * Cuts a text into plain and bold pieces: what stands between two "$" signs on the same line is bold, and the signs are
 * removed.
 */
export function textPieces(text = ''): Piece[] {
  return text
    .split(/(\$.*?\$)/)
    .filter((piece) => piece.trim())
    .map((piece) => {
      const isBold = piece.startsWith('$') && piece.endsWith('$')
      return { isBold, text: isBold ? piece.slice(1, -1) : piece.trim() }
    })
}
