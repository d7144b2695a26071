import { useAppStore } from '../../store'
import { useString } from '../../ui'
import { DishName, DishPopup, useChosenDish } from './DishPopup'
import { useDishWriter } from './useDishWriter'
import { unvoidAndTell } from './voidAndTell'

/** Puts voided units of a dish back on the order, and tells the kitchen if it has read that they are off. */
export function UnvoidDishPopup() {
  const string = useString()
  const store = useAppStore()
  const write = useDishWriter()
  const dish = useChosenDish('unvoidItemVisible')
  const setItemToUnVoid = () => write(dish.order, (draft, edit) => unvoidAndTell(edit, draft, dish, store.getState()))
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
