import { useState } from 'react'
import { convertToDecimal, onChangeCashInput } from '../../common/money'
import { useCurrency } from '../useCurrency'

/** An amount that staff may type over. It offers what is due, anew whenever that changes. */
export function useAmountField(due: number) {
  const { country, figures } = useCurrency()
  const [typed, setTyped] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  const [offered, setOffered] = useState(due)
  const fill = (text: string | null) => {
    setTyped(text)
    setError(null)
  }
  if (offered !== due) {
    setOffered(due)
    fill(null)
  }

  const text = typed ?? figures(due)
  return {
    text,
    /** 0 for a text that is no amount. */
    amount: error ? 0 : Number(convertToDecimal(text, country)) || 0,
    isWrong: text === '' || error !== null,
    onChangeText: (next: string) => onChangeCashInput(next, setTyped, setError, country),
    setAmount: (amount: number) => fill(figures(amount)),
  }
}
