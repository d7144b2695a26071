interface Piece {
  text: string
  isBold: boolean
}

/** Cuts a text at its marks: what stands between two "$" signs on one line is bold and loses the signs. */
export function textPieces(text = ''): Piece[] {
  return text
    .split(/(\$.*?\$)/)
    .filter((piece) => piece.trim())
    .map((piece) => {
      const isBold = piece.startsWith('$') && piece.endsWith('$')
      return { isBold, text: isBold ? piece.slice(1, -1) : piece.trim() }
    })
}
