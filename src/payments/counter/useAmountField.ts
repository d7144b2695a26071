import { readAmount } from '../../common/typedAmount'
import { useAppSelector } from '../../store'
import { selectCountry } from '../../store/selectors/restaurant'
import { paymentTurn } from '../onlinePayments'
import { useFigures } from '../useFigures'
import { useStateWhile } from './useStateWhile'

/** An amount that staff may type over. What they have typed stays until a payment was taken here. */
export function useAmountField(offered: number) {
  const country = useAppSelector(selectCountry)
  const figures = useFigures()
  const [typed, setTyped] = useStateWhile<string>(useAppSelector(paymentTurn))
  const text = typed ?? figures(offered)
  const { amount, problem } = readAmount(text, country)
  return {
    text,
    isTyped: Boolean(typed),
    /** What to type in place of a text that is no amount. */
    problem,
    /** 0 for a text that is no amount. */
    amount: amount ?? 0,
    onChangeText: setTyped,
    setAmount: (chosen: number) => setTyped(figures(chosen)),
  }
}
