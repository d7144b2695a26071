import { sum } from '../../src/billing/amounts'
import { roundUptoN } from '../../src/common/money'
import { convertToDecimal } from '../../src/common/typedAmount'
import type { Books } from './books'

/** The dishes of every bill on paper come to its sub-total, and its lines to its total. */
export function slipsAddUp({ paper, rd: [restaurant] }: Books): string[] {
  const amountIn = (line: string) => convertToDecimal(/-?[\d.,]+$/.exec(line)![0], restaurant.country_code) as number
  return paper.flatMap(({ lines }) => {
    const texts = lines.map((line) => line.trim().replace(/\s+/g, ' '))
    const [start, end] = [/^QTY /, /^TOTAL: /].map((pattern) => texts.findIndex((text) => pattern.test(text)))
    const rows = texts
      .slice(start, end)
      .filter((text) => /: (RM|Rp) -?[\d.,]+$/.test(text) && !text.startsWith('ITEM DISCOUNT'))
    if (start < 0 || !rows.length) return []
    const dishes = texts.slice(start, end).filter((text) => /^\d+ .* [\d.,]+$/.test(text))
    const holds = [
      roundUptoN(sum(dishes, amountIn)) === amountIn(rows.find((text) => text.startsWith('SUB-TOTAL')) ?? rows[0]),
      roundUptoN(sum(rows, amountIn)) === amountIn(texts[end]),
    ]
    return holds.every(Boolean) ? [] : `a slip doesn't add up:\n${texts.slice(start, end + 1).join('\n')}`
  })
}
