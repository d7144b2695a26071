import { Utensils } from 'lucide-react'
import { memo, useState, type ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { Colors, font, isTablet, Styles, u } from '../../common/theme'
import type { MenuItem } from '../../database/schema'
import { Photo } from '../../platform/Photo'
import { useAfterPaint } from '../../platform/useAfterPaint'
import { useAppSelector } from '../../store'
import { Icon, Touchable } from '../../ui'
import { selectCartQuantities } from '../cart/cartContents'
import { tileHeight } from './metrics'
import type { Listing } from './offer'
import type { DishLabel } from './useDishLabels'

interface DishTileProps {
  listing: Listing
  labelOf(dish: MenuItem): DishLabel
  /** The open item that is being sold again. */
  isChosen: boolean
  onPress(dish: MenuItem): void
}

/** A dish with its price, and over its picture how much of it the cart holds. */
export const DishTile = memo(function DishTile(props: DishTileProps) {
  const {
    listing: { item, name },
    labelOf,
    isChosen,
    onPress,
  } = props
  const { price, per, photo } = labelOf(item)
  const [failedPhoto, setFailedPhoto] = useState<string>()
  const isCramped = !isTablet || price.length > 9
  const measure = per ? <Text style={[font.regular, styles.per, isCramped && styles.corner]}>{per}</Text> : null
  return (
    <Touchable onPress={() => onPress(item)} style={[Styles.card, Styles.contained, styles.tile]}>
      <View aria-hidden style={styles.picture}>
        {photo && photo !== failedPhoto ? (
          <Photo key={photo} uri={photo} onError={() => setFailedPhoto(photo)} />
        ) : (
          <Icon name={Utensils} size={u(36)} color={Colors.hint} />
        )}
        <Overlay dish={item} isChosen={isChosen}>
          {isCramped && measure}
        </Overlay>
      </View>
      <Text numberOfLines={2} style={[font.medium, styles.text, styles.name]}>
        {name}
      </Text>
      <Text style={[font.bold, styles.text, styles.price, price.length > 12 && styles.long]}>
        {price}
        {!isCramped && measure}
      </Text>
    </Touchable>
  )
})

/**
 * Takes the place of its children. It watches the cart by itself, so that a tap draws nothing else of the menu, and
 * follows a frame after the cart's line.
 */
function Overlay({ dish, isChosen, children }: { dish: MenuItem; isChosen: boolean; children: ReactNode }) {
  const cartItemQuantity = useAfterPaint(useAppSelector((state) => selectCartQuantities(state).get(dish.id)))
  if (!isChosen && !cartItemQuantity) return children
  return (
    <View style={styles.veil}>
      {isChosen ? (
        <Icon name="check" size={u(28)} color={Colors.white} style={styles.tick} />
      ) : (
        <Text style={[font.bold, styles.disc]}>{cartItemQuantity}</Text>
      )}
    </View>
  )
}

const line = u(isTablet ? 20 : 18)
const disc = u(isTablet ? 48 : 44)
const centred = { alignItems: 'center', justifyContent: 'center' } as const

const styles = StyleSheet.create({
  tile: { height: tileHeight },
  picture: { ...centred, height: u(isTablet ? 66 : 60), backgroundColor: `${Colors.hint}1a` },
  veil: { ...StyleSheet.absoluteFill, ...centred, backgroundColor: `${Colors.black}4d` },
  disc: {
    minWidth: disc,
    paddingHorizontal: u(8),
    borderRadius: 999,
    backgroundColor: Colors.ink,
    color: Colors.white,
    fontSize: u(isTablet ? 24 : 20),
    lineHeight: disc,
    textAlign: 'center',
  },
  tick: { ...centred, width: disc, height: disc, borderRadius: 999, backgroundColor: Colors.primaryBlue },
  text: {
    marginLeft: u(isTablet ? 12 : 8),
    marginRight: u(4),
    fontSize: u(isTablet ? 16 : 14),
    lineHeight: line,
  },
  name: { height: 2 * line, marginTop: u(isTablet ? 8 : 6), marginBottom: u(2), color: Colors.ink },
  price: { color: Colors.greenInk, ...({ whiteSpace: 'nowrap' } as object) },
  // Rupiah in six figures.
  long: { fontSize: u(isTablet ? 16 : 12) },
  per: { fontSize: u(12), color: Colors.darkGray },
  // Where the tile is too narrow for it to follow the price.
  corner: { position: 'absolute', top: 0, right: 0, paddingHorizontal: u(4), backgroundColor: Colors.white },
})
