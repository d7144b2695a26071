/*
 * Shows the dish with its variant and add-ons and, unless it is weighed, a stepper for how many
 * units get the discount. The count belongs to the caller: a press sends a function from the old
 * count to the new one, which returns the old count once the limit is reached.
 */
import { measureOf } from '../../billing/measures'
import { roundUptoN } from '../../common/money'
import { isTablet } from '../../common/theme'
import type { CartItem, OrderItem } from '../../database/schema'
import { quantityText } from '../../slips/texts/itemTexts'
import { useAppSelector } from '../../store'
import { selectDishName } from '../../store/selectors/dishNames'
import { Column, FoldedText, MyAppText, Row, Section, Stepper, useString } from '../../ui'

interface DiscountItemDetailProps {
  itemDetail: CartItem | OrderItem
  quantity: number
  discountQty: number
  /**
   * The caller chooses the count that the change starts from. DiscountOnItem passes its capped
   * one: with a quantity of 2.5, a step up from 2 asks for 3 and is shown as 2.5, and the next
   * step down starts from 2.5 and gives 1.5.
   */
  setDiscountQty(change: (count: number) => number): void
}

/** Which dish it is, and how many of its units get the discount: a weighed one gets it as a whole. */
export function DiscountItemDetail({ itemDetail, quantity, discountQty, setDiscountQty }: DiscountItemDetailProps) {
  const string = useString()
  const name = useAppSelector((state) => selectDishName(state, itemDetail))
  const { variation_name, new_addons_name } = itemDetail
  // A measure means a weighed dish: its whole quantity is shown as text and can't be stepped.
  const measure = measureOf(itemDetail)
  // Rounded, because 1.3 - 1 gives 0.30000000000000004.
  const step = (by: number) =>
    setDiscountQty((count) => ((by < 0 ? count > 1 : count < quantity) ? roundUptoN(count + by, 6) : count))
  return (
    <Section title={string('selectItemQuantity')}>
      <Row gap={12}>
        <Column grow>
          <MyAppText size={18} weight="bold" tone="ink">
            {name}
          </MyAppText>
          {Boolean(variation_name) && <Options text={`${string('variants')} : ${variation_name}`} />}
          {Boolean(new_addons_name) && <Options text={`${string('addOns')} : ${new_addons_name}`} />}
        </Column>
        {measure ? (
          <MyAppText money size={20} weight="bold" tone="ink">
            {quantityText({ qty: quantity, measure })}
          </MyAppText>
        ) : (
          <Stepper small={!isTablet} label={name} value={discountQty} min={1} max={quantity} onStep={step} />
        )}
      </Row>
    </Section>
  )
}

const Options = ({ text }: { text: string }) => <FoldedText text={text} size={14} weight="medium" />
