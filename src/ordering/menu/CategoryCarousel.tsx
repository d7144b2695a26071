import { memo, useRef } from 'react'
import { ScrollView, StyleSheet, View, type ViewProps } from 'react-native'
import { Colors, isTablet, touch, u } from '../../common/theme'
import { MyAppText, Touchable, useString } from '../../ui'
import { gap, margin } from './metrics'
import type { Shelf } from './offer'
import { mainMenu } from './swipes'

interface CategoryCarouselProps {
  shelves: readonly Shelf[]
  /** None on the main menu. */
  selectedCategory: Shelf | undefined
  handleSelectedCategory(id: string): void
}

/** The way back to the main menu, and a strip of categories that brings the chosen one to its start. */
export const CategoryCarousel = memo(function CategoryCarousel(props: CategoryCarouselProps) {
  const { shelves, selectedCategory, handleSelectedCategory } = props
  const string = useString()
  const strip = useRef<ScrollView>(null)
  const scrollTo = (x: number) => strip.current?.scrollTo({ x, animated: true })
  const showMainMenu = () => {
    scrollTo(0)
    handleSelectedCategory(mainMenu)
  }

  return (
    <View role="tablist" style={styles.row}>
      <MenuTab title={string('mainMenu')} isSelected={!selectedCategory} onPress={showMainMenu} />
      <ScrollView ref={strip} horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.strip}>
        {shelves.map((shelf) => (
          <MenuTab
            // Made anew when it is chosen, so that it tells where it stands.
            key={`${shelf.category._id} ${shelf === selectedCategory}`}
            title={shelf.category.name}
            colour={shelf.colour}
            isSelected={shelf === selectedCategory}
            onPress={() => handleSelectedCategory(shelf.category.id!)}
            onLayout={shelf === selectedCategory ? ({ nativeEvent }) => scrollTo(nativeEvent.layout.x) : undefined}
          />
        ))}
      </ScrollView>
    </View>
  )
})

interface MenuTabProps extends Pick<ViewProps, 'onLayout'> {
  title: string | null
  /** The main menu has none. */
  colour?: string
  isSelected: boolean
  onPress(): void
}

/** Of a category that isn't chosen only the fill fades. */
function MenuTab({ title, colour, isSelected, ...rest }: MenuTabProps) {
  const fill = colour ? { backgroundColor: isSelected ? colour : colour + faded } : styles.main
  return (
    <Touchable role="tab" aria-selected={isSelected} {...rest} style={[styles.tab, fill, isSelected && styles.chosen]}>
      <MyAppText size={16} weight={colour ? 'medium' : 'bold'} tone="ink" numberOfLines={1}>
        {title}
      </MyAppText>
    </Touchable>
  )
}

/** An opacity of 30 %. */
const faded = '4D'
const between = u(isTablet ? 8 : 6)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: between, paddingLeft: margin, paddingBottom: u(gap) },
  strip: { gap: between, paddingRight: margin },
  tab: {
    height: touch(isTablet ? 56 : 48),
    justifyContent: 'center',
    paddingHorizontal: u(isTablet ? 20 : 14),
    borderRadius: u(8),
  },
  main: { borderWidth: 1, borderColor: Colors.line, backgroundColor: Colors.white },
  chosen: { boxShadow: `inset 0 ${-u(4)}px 0 ${Colors.ink}` },
})
