import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'

const dishes = Array.from({ length: 24 }, (_, index) => ({ name: `Dish ${index + 1}`, price: 4.5 + index }))

/** The least that taking an order can be: a tap on a tile adds a line and changes the total. */
function BarePage() {
  const [lines, setLines] = useState<typeof dishes>([])
  return (
    <View style={styles.page}>
      <View style={styles.menu}>
        {dishes.map((dish) => (
          <Pressable key={dish.name} role="button" onPress={() => setLines([...lines, dish])} style={styles.tile}>
            <Text>{dish.name}</Text>
            <Text>RM {dish.price.toFixed(2)}</Text>
          </Pressable>
        ))}
      </View>
      <View style={styles.cart}>
        <ScrollView>
          {lines.map(({ name, price }, position) => (
            <View key={position} role="listitem" style={styles.line}>
              <Text>{name}</Text>
              <Text>RM {price.toFixed(2)}</Text>
            </View>
          ))}
        </ScrollView>
        <Text>Total RM {lines.reduce((sum, { price }) => sum + price, 0).toFixed(2)}</Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  page: { height: 780, flexDirection: 'row' },
  menu: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  tile: { width: 192, height: 120, padding: 12, borderWidth: 1, borderRadius: 8 },
  cart: { width: 440 },
  line: { flexDirection: 'row', justifyContent: 'space-between', padding: 16, borderBottomWidth: 1 },
})

createRoot(document.body.appendChild(document.createElement('div'))).render(<BarePage />)
