import { ScrollView, StyleSheet, View } from 'react-native'
import { itemsWord } from '../../common/orderTexts'
import { isTablet, u } from '../../common/theme'
import { Grid, MyAppText, Touchable, useString } from '../../ui'
import { columns, gap, margin } from './metrics'
import type { Shelf } from './offer'

interface CategoryTileCarouselProps {
  shelves: readonly Shelf[]
  handleSelectedCategory(id: string): void
  swipes: object
}

/** The main menu: a coloured tile for each category. */
export function CategoryTileCarousel({ shelves, handleSelectedCategory, swipes }: CategoryTileCarouselProps) {
  return (
    <ScrollView contentContainerStyle={styles.fill}>
      <View {...swipes} style={styles.fill}>
        <Grid columns={columns} gap={gap} style={styles.grid}>
          {shelves.map((shelf) => (
            <CategoryTile
              key={shelf.category._id}
              {...shelf}
              onPress={() => handleSelectedCategory(shelf.category.id!)}
            />
          ))}
        </Grid>
      </View>
    </ScrollView>
  )
}

function CategoryTile({ category, colour, dishes, onPress }: Shelf & { onPress(): void }) {
  // The count's word follows the language.
  useString()
  return (
    <Touchable onPress={onPress} style={[styles.tile, { backgroundColor: colour }]}>
      <MyAppText size={isTablet ? 18 : 16} weight="bold" tone="ink" numberOfLines={2}>
        {category.name}
      </MyAppText>
      <MyAppText size={14} tone="ink">{`${dishes.length} ${itemsWord(dishes.length)}`}</MyAppText>
    </Touchable>
  )
}

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  grid: { paddingHorizontal: margin, paddingBottom: margin },
  tile: {
    height: u(isTablet ? 120 : 104),
    justifyContent: 'flex-end',
    padding: u(isTablet ? 16 : 10),
    borderRadius: u(8),
  },
})
