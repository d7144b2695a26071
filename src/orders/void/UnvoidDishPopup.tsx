import { useString } from '../../ui'
import { DishName, DishPopup, useChosenDish } from './DishPopup'
import { useDishWriter } from './useDishWriter'
import { unvoidDish } from './voidDish'

/** Puts voided units of a dish back on the order. */
export function UnvoidDishPopup() {
  const string = useString()
  const write = useDishWriter()
  const dish = useChosenDish('unvoidItemVisible')
  const setItemToUnVoid = () => write(dish.order, (draft) => unvoidDish(draft, dish))
  return (
    <DishPopup
      dish={dish}
      title={string('unvoidDish')}
      description={
        <>
          <DishName name={dish.name} />
          {`\n${string('unvoidDishDesc')}`}
        </>
      }
      subHeading={string('enterDishQtyunvoid')}
      onConfirm={setItemToUnVoid}
    />
  )
}
