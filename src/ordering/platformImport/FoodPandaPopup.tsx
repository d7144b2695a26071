import { Bike, ShoppingBag } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { Styles, u } from '../../common/theme'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Disc, Grid, MyAppText, Popup, PopupHeading, Section, Touchable, useString } from '../../ui'
import { PlatformBand } from './PlatformBand'
import { foodpanda } from './platforms'

const ways = [
  { key: 'delivery', icon: Bike, tone: 'amber' },
  { key: 'pickup', icon: ShoppingBag, tone: 'red' },
] as const

/** Delivery or pickup. The platform's record gives an order its type, so either answer only closes the question. */
export function FoodPandaPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  return (
    <Popup>
      <PlatformBand platform={foodpanda} />
      <Section gap={16}>
        <PopupHeading>{string('foodPandaOrderType')}</PopupHeading>
        <Grid columns={2} gap={16}>
          {ways.map(({ key, icon, tone }) => (
            <Touchable
              key={key}
              onPress={() => dispatch(setPopupVisible('fpOrderSelectionVisible', false))}
              style={[Styles.card, styles.tile]}
            >
              <Disc icon={icon} tone={tone} size={48} />
              <MyAppText size={18} weight="medium" tone="ink" style={styles.name}>
                {string(key)}
              </MyAppText>
            </Touchable>
          ))}
        </Grid>
      </Section>
    </Popup>
  )
}

const styles = StyleSheet.create({
  tile: { height: u(80), flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: u(12) },
  name: { textTransform: 'capitalize' },
})
