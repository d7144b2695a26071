import { useState } from 'react'
import { roundUptoN } from '../common/money'
import type { Bill } from '../database/schema'
import { useMoney } from '../shared/useMoney'
import { MyAppText, useString } from '../ui'

/**
 * For a question whose answer gives up an order: what others have been paid for it since the question was opened. Its
 * line is kept free, so that no answer moves.
 */
export function PaidMeanwhile({ bill }: { bill: Bill | undefined }) {
  const string = useString()
  const money = useMoney()
  const paid = bill?.paid ?? 0
  const [paidAtOpening] = useState(paid)
  const amount = roundUptoN(paid - paidAtOpening)
  return (
    <MyAppText center size={16} weight="bold" tone="red">
      {amount > 0 ? string('paidMeanwhile', { amount: money(amount) }) : ' '}
    </MyAppText>
  )
}
