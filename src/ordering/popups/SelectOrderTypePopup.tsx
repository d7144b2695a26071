/*
 * Shows a grid of tiles, one for each entry of the order type list, and sends a press down one of
 * two paths. An entry with an import popup swaps this popup for that one and starts no order. For
 * the others the entry is stored as the chosen order type, and then the menu screen opens. Which
 * path applies is worked out at the press.
 */
import { Image, StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { getCompleteImageUrl } from '../../platform/images'
import { openScreen, useAppSelector, useAppStore, type OrderTypeEntry } from '../../store'
import { chooseOrderType } from '../../store/commands'
import { setPopupVisible } from '../../store/popup'
import { selectOrderTypeList } from '../../store/selectors/orderTypes'
import { Grid, MyAppText, Popup, Section, Touchable, useString } from '../../ui'
import { importPopupOf } from '../platformImport/platforms'

/**
 * The restaurant's own order types and its delivery platforms. A choice starts an order, or changes the type of the
 * one that is being taken: the order-taking screen never opens over itself.
 */
export function SelectOrderTypePopup() {
  const string = useString()
  const store = useAppStore()
  const orderTypeList = useAppSelector(selectOrderTypeList)
  const close = () => store.dispatch(setPopupVisible('selectOrderTypeVisible', false))

  // Closes this popup on both paths, before anything else is opened. The restaurant is read from
  // the store at the press, so the component need not subscribe to it.
  const onPressHandler = (entry: OrderTypeEntry) => {
    const importPopup = importPopupOf(entry, store.getState().realmReducer.restaurantDetail)
    close()
    if (importPopup) return store.dispatch(setPopupVisible(importPopup, true))
    // A deep copy is handed on, so the chosen type shares no object with the list behind the
    // tiles.
    chooseOrderType(store.dispatch, { entry: structuredClone(entry) })
    openScreen('MenuScreen')
  }
  return (
    <Popup title={string('selectOrderType')} onClose={close} width={778}>
      <Section>
        <Grid columns={isTablet ? 4 : 3} gap={isTablet ? 12 : 8} style={styles.grid}>
          {orderTypeList.map((entry, position) => (
            <PaymentOption key={position} itemObj={entry} onPress={() => onPressHandler(entry)} />
          ))}
        </Grid>
      </Section>
    </Popup>
  )
}

/** The tile of an order type. */
function PaymentOption({ itemObj: { name, img }, onPress }: { itemObj: OrderTypeEntry; onPress(): void }) {
  // The picture is asked for as PNG: `dinein.svg` becomes `dinein.png`. Without a picture name
  // there is no address, and the tile shows its text alone.
  const uri = img && getCompleteImageUrl(AppConstants.korderTypeImage, img.replace('.svg', '.png'))
  return (
    <Touchable onPress={onPress} style={[Styles.card, styles.tile]}>
      {uri ? <Image source={{ uri }} resizeMode="contain" style={styles.picture} /> : null}
      <MyAppText center numberOfLines={2} size={isTablet ? 20 : 16} weight="medium" tone="ink">
        {name}
      </MyAppText>
    </Touchable>
  )
}

const picture = u(isTablet ? 70 : 56)

const styles = StyleSheet.create({
  grid: { paddingVertical: isTablet ? u(8) : 0 },
  tile: {
    minHeight: u(isTablet ? 150 : 124),
    alignItems: 'center',
    justifyContent: 'center',
    gap: u(12),
    paddingHorizontal: u(4),
    boxShadow: `0 2px 8px ${Colors.ink}14`,
  },
  picture: { width: picture, height: picture },
})
