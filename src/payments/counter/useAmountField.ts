import { convertToDecimal, onChangeCashInput } from '../../common/money'
import { useAppSelector } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { useFigures } from '../useFigures'
import { useStateWhile } from './useStateWhile'

/** An amount that staff may type over. It offers what is due, anew whenever that changes. */
export function useAmountField(due: number) {
  const country = useAppSelector(selectCountry)
  const figures = useFigures()
  const [typed, setTyped] = useStateWhile<string>(due)
  const [error, setError] = useStateWhile<string>(due)

  const text = typed ?? figures(due)
  return {
    text,
    /** 0 for a text that is no amount. */
    amount: error ? 0 : Number(convertToDecimal(text, country)) || 0,
    isWrong: text === '' || error !== null,
    onChangeText: (next: string) => onChangeCashInput(next, setTyped, setError, country),
    setAmount(amount: number) {
      setTyped(figures(amount))
      setError(null)
    },
  }
}
