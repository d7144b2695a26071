import { useState } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { Styles, touch, u } from '../../common/theme'
import { useRealm } from '../../database'
import type { Order } from '../../database/schema'
import { useBackPress } from '../../platform/backPress'
import { showToast } from '../../platform/toast'
import { useOrder } from '../../shared/usePopupOrder'
import { useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Choice, Field, IconButton, MyAppText, Row, useString } from '../../ui'
import { PaidMeanwhile } from '../PaidMeanwhile'
import { panel } from '../panelStyles'
import { declinableDishes, missingAnswer, type DeclineReason } from './declineDishes'
import { writeDecline } from './writeDecline'

type Option = DeclineReason['option']

/** Asks why an order or its new dishes are declined, and declines them. */
export function DeclineOrder({ orderDetailInfo: order }: { orderDetailInfo: Order }) {
  const string = useString()
  const store = useAppStore()
  const realm = useRealm()
  const [option, setOption] = useState<Option | null>(null)
  const [missing, setMissing] = useState<readonly string[]>([])
  const [texts, setTexts] = useState({ fakeOrder: '', otherReason: '' })

  const close = () => store.dispatch(setPopupVisible('declineVisible', false))
  const onPressOptionIndex = (chosen: Option) => {
    setOption(chosen)
    if (chosen !== 'itemNotAvailable') setMissing([])
  }
  const onValueCheckBoxHandler = (id: string) =>
    setMissing(missing.includes(id) ? missing.filter((each) => each !== id) : [...missing, id])
  const declineOrder = () => {
    const reason = option && (option === 'itemNotAvailable' ? { option, missing } : { option, text: texts[option] })
    const question = missingAnswer(reason)
    if (question) showToast(string(question))
    else if (reason && writeDecline(store, realm, order, reason)) close()
  }
  useBackPress(() => {
    close()
    return true
  })

  // Those of a large order would push the other reasons out of sight.
  const dishes = option === 'itemNotAvailable' ? declinableDishes(order) : []
  const radio = (each: Option, title: string) => (
    <Choice bare mark="radio" title={title} chosen={option === each} onPress={() => onPressOptionIndex(each)} />
  )
  return (
    <>
      <MyAppText size={16} weight="bold" tone="ink" style={styles.question}>
        {string('askReasonToDecline')}
      </MyAppText>
      <PaidMeanwhile bill={useOrder(order.order_id).bill} />
      <ScrollView style={Styles.grow} contentContainerStyle={styles.answers}>
        {radio('itemNotAvailable', string('itemNotavailable'))}
        {dishes.map(({ order_item_id, item_name }) => (
          <Choice
            key={order_item_id}
            bare
            mark="checkbox"
            title={item_name ?? ''}
            chosen={missing.includes(order_item_id ?? '')}
            onPress={() => onValueCheckBoxHandler(order_item_id ?? '')}
            style={styles.dish}
          />
        ))}
        {(['fakeOrder', 'otherReason'] as const).map((each) => (
          <View key={each}>
            {radio(each, string(each))}
            <Field
              aria-label={string(each)}
              placeholder={string('typeReasonHere')}
              value={texts[each]}
              onChangeText={(text) => setTexts({ ...texts, [each]: text })}
            />
          </View>
        ))}
      </ScrollView>
      <View style={panel.foot}>
        <Row gap={8} style={panel.buttons}>
          <IconButton icon="delete" title={string('exit')} onPress={close} style={panel.tile} />
          <Button main grow kind="dangerOutline" title={string('declineOrder')} onPress={declineOrder} />
        </Row>
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  question: { paddingHorizontal: u(16), paddingTop: u(16), paddingBottom: u(4) },
  answers: { paddingHorizontal: u(16), paddingBottom: u(16) },
  dish: { minHeight: touch(44), marginLeft: u(36) },
})
