import { convertToDecimal, onChangeCashInput } from '../../common/money'
import { useAppSelector } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { paymentTurn } from '../onlinePayments'
import { useFigures } from '../useFigures'
import { useStateWhile } from './useStateWhile'

/** An amount that staff may type over. What they have typed stays until a payment was taken here. */
export function useAmountField(offered: number) {
  const country = useAppSelector(selectCountry)
  const figures = useFigures()
  const turn = useAppSelector(paymentTurn)
  const [typed, setTyped] = useStateWhile<string>(turn)
  const [error, setError] = useStateWhile<string>(turn)

  const text = typed ?? figures(offered)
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
