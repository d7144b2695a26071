import { sum } from '../../src/billing/amounts'
import { roundUptoN } from '../../src/common/money'
import { convertToDecimal } from '../../src/common/typedAmount'
import type { Books } from './books'

/**
 * The dishes of every bill on paper come to its sub-total, and its lines to its total: those above it, and what was paid
 * and went back with what is still open.
 */
export function slipsAddUp({ paper, rd: [restaurant] }: Books): string[] {
  const amountIn = (line: string) => convertToDecimal(/-?[\d.,]+$/.exec(line)![0], restaurant.country_code) as number
  return paper.flatMap(({ lines }) => {
    // An amount that doesn't fit beside its name stands below it.
    const whole = lines.join('\n').replace(/:\s*\n\s*(RM|Rp) /g, ': $1 ')
    const texts = whole.split('\n').map((line) => line.trim().replace(/\s+/g, ' '))
    const [start, end] = [/^QTY /, /^TOTAL: /].map((pattern) => texts.findIndex((text) => pattern.test(text)))
    const rows = texts
      .slice(start, end)
      .filter((text) => /: (RM|Rp) -?[\d.,]+$/.test(text) && !text.startsWith('ITEM DISCOUNT'))
    if (start < 0 || !rows.length) return []
    const dishes = texts.slice(start, end).filter((text) => /^\d+ .* [\d.,]+$/.test(text))
    // An order whose last dish was voided has none.
    const subTotals = rows.filter((text) => text.startsWith('SUB-TOTAL'))
    const below = texts.slice(end + 1)
    const [plus, minus] = [added, takenOff].map((labels) => below.filter((text) => labels.test(text)))
    const missing = amountIn(texts[end]) - sum(plus, amountIn) + sum(minus, amountIn)
    const holds = [
      roundUptoN(sum(dishes, amountIn)) === sum(subTotals, amountIn),
      roundUptoN(sum(rows, amountIn)) === amountIn(texts[end]),
      // What is open is told in whole coins. A guest's bill doesn't tell it after a part payment of the whole table.
      !plus.length || Math.abs(missing) < (restaurant.base_roundoff || 0.01),
    ]
    return holds.every(Boolean) ? [] : `a slip doesn't add up:\n${texts.slice(start).join('\n')}`
  })
}

const added =
  /^(CASH RECEIVED|TUNAI DITERIMA|AMOUNT PAID|JUMLAH LUNAS|AMOUNT TO BE PAID|SISA PEMBAYARAN|AMOUNT TO REFUND|PENGEMBALIAN DANA): /
const takenOff = /^(CASH RETURNED|TUNAI DIKEMBALIKAN|REFUND GIVEN|REFUND DIBERIKAN): /
