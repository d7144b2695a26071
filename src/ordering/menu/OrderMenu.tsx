import { useCallback, useMemo, useState } from 'react'
import { StyleSheet } from 'react-native'
import { isTablet, u } from '../../common/theme'
import type { MenuItem } from '../../database/schema'
import { useBackPress } from '../../platform/backPress'
import { swipeable, type Swipe } from '../../platform/swipe'
import { showToast } from '../../platform/toast'
import { useMinute } from '../../shared/MinuteClock'
import { useAppSelector, useAppStore } from '../../store'
import { selectOrderType } from '../../store/selectors/prices'
import { Button, CloseButton, Column, Field, MyAppText, Row, useIsWide, useString } from '../../ui'
import { addToCart } from '../addToCart'
import { linesToWeigh, selectCartCount, selectCartLines } from '../cart/cartContents'
import { isForSomebody } from '../creation/particulars'
import { useOrderTaking } from '../creation/useOrderTaking'
import { noOpenItem, toggleOpenItem, type OpenItemChoice } from '../openItem/openItemForm'
import { CategoryCarousel } from './CategoryCarousel'
import { CategoryTileCarousel } from './CategoryTileCarousel'
import { DishGrid } from './DishGrid'
import { gap, margin } from './metrics'
import { isOpenItem, matching, selectOffer } from './offer'
import { categoryAfterSwipe, mainMenu } from './swipes'

interface OrderMenuProps {
  /** Set while an open item is being entered. */
  openItem: OpenItemChoice | null
  setOpenItem(change: (before: OpenItemChoice | null) => OpenItemChoice | null): void
}

/** Leads to every dish that can be sold: by its category, by a search, or among the open items sold before. */
export function OrderMenu({ openItem, setOpenItem }: OrderMenuProps) {
  const string = useString()
  const store = useAppStore()
  const taking = useOrderTaking()
  const isWide = useIsWide()
  const minute = useMinute()
  const { shelves, dishes, openItems } = useAppSelector((state) => selectOffer(state, minute))
  const [selectedCategory, setSelectedCategory] = useState(mainMenu)
  const [search, setSearch] = useState('')
  /** A dish has been taken from what was found, so the next tap on the search is for another. */
  const [isFound, setFound] = useState(false)
  const shelf = shelves.find(({ category }) => category.id === selectedCategory)

  const listed = useMemo(() => {
    if (openItem) return matching(openItems, openItem.openItemName)
    return search ? matching(dishes, search) : shelf?.dishes
  }, [openItem, openItems, search, dishes, shelf])

  const onPressHandler = useCallback(
    (dish: MenuItem) => {
      setFound(true)
      // A cart that lies over the menu asks for the weight when it is opened.
      if (isWide) taking.endWeighing(linesToWeigh(selectCartLines(store.getState()), taking.state.weighed))
      const place = store.getState().realmReducer.restaurantDetail?.open_items
      if (isOpenItem(dish, place)) setOpenItem((before) => toggleOpenItem(before, dish))
      else addToCart(store, dish, taking)
    },
    [store, taking, isWide, setOpenItem],
  )

  const searchHandler = (text: string) => {
    setSearch(text)
    setFound(false)
  }
  // Back leads from a search or a category to the menu. Only "Exit" throws away what has been entered.
  useBackPress(() => {
    if (search) searchHandler('')
    else if (shelf) setSelectedCategory(mainMenu)
    else if (selectCartCount(store.getState())) showToast(string('cartStays'))
    else if (isForSomebody(taking.state.entered, selectOrderType(store.getState()))) showToast(string('exitIsInCart'))
    else return false
    return true
  })
  const openItemHandler = () => setOpenItem((before) => (before ? null : noOpenItem))
  const swipeHandler = (swipe: Swipe | null) => {
    if (swipe && !search) setSelectedCategory(categoryAfterSwipe(shelves, selectedCategory, swipe))
  }
  const swipes = swipeable({ onEnd: swipeHandler })

  return (
    <Column grow>
      {openItem ? (
        <OpenItemBar isChosen={openItem.selectedOpenItem !== null} onClose={openItemHandler} />
      ) : (
        <Row gap={gap} style={styles.bar}>
          <Button kind="outline" title={string('openItem')} onPress={openItemHandler} />
          <Column grow>
            <Field
              icon="search"
              placeholder={string('searchItem')}
              value={search}
              typedAnew={isFound}
              onChangeText={searchHandler}
            />
          </Column>
        </Row>
      )}
      {!openItem && !search && (
        <CategoryCarousel shelves={shelves} selectedCategory={shelf} handleSelectedCategory={setSelectedCategory} />
      )}
      {listed ? (
        <DishGrid
          listings={listed}
          heading={openItem ? `open ${openItem.openItemName}` : `${selectedCategory} ${search}`}
          isSearch={search !== ''}
          selectedOpenItem={openItem?.selectedOpenItem}
          onPress={onPressHandler}
          swipes={swipes}
        />
      ) : (
        <CategoryTileCarousel shelves={shelves} handleSelectedCategory={setSelectedCategory} swipes={swipes} />
      )}
    </Column>
  )
}

function OpenItemBar({ isChosen, onClose }: { isChosen: boolean; onClose(): void }) {
  const string = useString()
  // The device's back key ends the open item, not the whole cart; one that staff have chosen stays.
  useBackPress(() => {
    if (!isChosen) onClose()
    return true
  })
  return (
    <Row gap={12} style={styles.bar}>
      <CloseButton onPress={onClose} />
      <MyAppText size={isTablet ? 24 : 20} weight="bold" tone="ink">
        {string('addOpenItem')}
      </MyAppText>
    </Row>
  )
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: margin, paddingTop: u(gap), paddingBottom: u(gap) },
})
