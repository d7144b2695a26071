/*
 * Draws one guest's part of a split bill: the dishes, the fees, the total and the buttons to print
 * and settle. It keeps no state of its own; the card and the stored share come in as props, and
 * what staff do goes out through callbacks. A few values worked out before the markup decide
 * between two looks. While the split is being edited, dishes can be moved and cards removed; once
 * it is saved or paid, the card is fixed and shows the stored amounts.
 */
import { Utensils } from 'lucide-react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { guestLines } from '../../billing/guestShares'
import { isPaidExactly } from '../../common/orderStatus'
import { guestName, itemsWord } from '../../common/orderTexts'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { BillGuest } from '../../database/schema'
import { string } from '../../i18n'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import { selectCurrency } from '../../store/selectors/restaurant'
import { Button, Capsule, Column, Disc, Figure, IconButton, MyAppText, Row, ToolButton } from '../../ui'
import type { Card, Dish } from './cards'
import { SplitBillDishRow } from './SplitBillDishRow'

interface SplitBillCardProps {
  card: Card
  /**
   * Counted from zero, and shown to staff plus one. The first card can't be deleted and its dishes
   * can't move left.
   */
  position: number
  /** Of all cards. */
  count: number
  /** What the guest owes by the stored split. */
  share: BillGuest | undefined
  /** What the guest has paid for dishes that were taken off since. */
  overpaid: number
  /**
   * Until this is true, printing and settling are disabled, and the total shows a dash instead of
   * an amount unless the card counts as paid.
   */
  saved: boolean
  /**
   * A side of -1 means the card before, 1 the card after. The handler is passed to a dish only
   * where such a neighbour exists.
   */
  onMove(dish: Dish, side: -1 | 1): void
  /**
   * Offered only on a card that isn't fixed and isn't the first.
   */
  onDelete(): void
  onPrint(): void
  /** Missing when nothing is left to pay on the whole bill. */
  onSettle?(): void
}

/**
 * The rest props gather the four callbacks. A new prop that isn't named here would end up among
 * them.
 */
export function SplitBillCard({ card, position, count, share, overpaid, saved, ...on }: SplitBillCardProps) {
  const { items } = card
  const money = useMoney()
  const currency = useAppSelector(selectCurrency)
  // Dishes that came after the split are nobody's until it is saved; the table may have paid for them.
  const isPaid = isPaidExactly(share) || !on.onSettle
  // Without a stored share both are undefined. Nothing then counts as a remainder, and the card
  // reads as unpaid unless the whole bill is settled.
  const { bill_total, balance } = share ?? {}
  // True when something is left, but not the full total: a balance of 30 on 40 is a remainder,
  // while 40 on 40 and 0 on 40 are not. A discount alone can cause this, so the state also asks
  // whether the guest has paid anything before it says partially paid.
  const isRest = Boolean(balance) && balance !== bill_total
  // Null while the split is being edited, as the stored balance may no longer fit the dishes on
  // the card. When it is set, its line takes the place of the one about money to give back.
  const owed = saved && isRest ? money(balance) : null
  // Who has got back all that they paid may owe it once more.
  const state = isPaid ? 'paid' : isRest && share?.paid ? 'partiallyPaid' : 'unpaid'
  // A paid card is locked even if the split isn't saved. A missing settle callback makes each card
  // paid, so it locks them all. An empty fixed card shows its fees instead of the hint to add
  // dishes.
  const isFixed = saved || isPaid
  // As on the guest's own bill, also after others have left the split.
  const name = guestName(card, position)

  return (
    <View role="group" aria-label={name} style={[Styles.card, Styles.grow]}>
      <View style={styles.head}>
        <Row between style={styles.name}>
          <MyAppText size={24} weight="bold" tone="ink">
            {name}
          </MyAppText>
          {!isFixed && position > 0 && (
            <ToolButton icon="delete" label={string('delete')} color={Colors.red} onPress={on.onDelete} />
          )}
        </Row>
        <Row between style={[styles.count, items.length === 0 && styles.unseen]}>
          <MyAppText size={14} tone="quiet">{`${string('Cart')} ${position + 1}/${count}`}</MyAppText>
          <MyAppText size={14} tone="quiet">{`${items.length} ${itemsWord(items.length)}`}</MyAppText>
        </Row>
      </View>

      {items.length === 0 && !isFixed ? (
        <Column grow gap={24} style={styles.empty}>
          <Disc icon={Utensils} tone="quiet" size={128} />
          <MyAppText center size={16} tone="quiet">
            {string('emptySplitBillMsg')}
          </MyAppText>
        </Column>
      ) : (
        <ScrollView contentContainerStyle={[styles.dishes, !isFixed && styles.movable]}>
          {items.map((dish) => (
            <SplitBillDishRow
              key={dish.order_item_id}
              {...{ dish, isFixed, isPaid }}
              onLeft={position > 0 ? () => on.onMove(dish, -1) : undefined}
              onRight={position < count - 1 ? () => on.onMove(dish, 1) : undefined}
            />
          ))}
          {isFixed && (
            <Column gap={8} style={styles.fees}>
              {(share ? guestLines(share) : []).map(({ fee_name, fee }, line) => (
                <Row key={line} between gap={8}>
                  <MyAppText size={14} tone={isPaid || !fee ? 'quiet' : 'ink'} style={Styles.grow}>
                    {fee_name}
                  </MyAppText>
                  <MyAppText money size={14} tone={isPaid || !fee ? 'quiet' : 'ink'}>
                    {money(fee)}
                  </MyAppText>
                </Row>
              ))}
            </Column>
          )}
        </ScrollView>
      )}

      <Column gap={12} style={styles.foot}>
        <Row between gap={8}>
          <Row gap={8} style={styles.label}>
            <MyAppText size={18} weight="bold" tone="ink" style={styles.words}>
              {string('totalBill')}
            </MyAppText>
            <Capsule type={tones[state]} title={string(state)} />
          </Row>
          <Figure size={32} tone={isPaid ? 'green' : 'ink'}>
            {isFixed && share ? money(share.bill_total) : `${currency} --`}
          </Figure>
        </Row>
        {(overpaid > 0 || owed) && (
          <MyAppText size={18} weight="bold" tone="red">
            {owed ? `${string('amountRemaining')} ${owed}` : string('giveBack', { amount: money(overpaid) })}
          </MyAppText>
        )}
        <Row gap={8}>
          <IconButton
            icon="print"
            title={string('print')}
            disabled={!saved}
            onPress={on.onPrint}
            style={isPaid && Styles.grow}
          />
          {!isPaid && (
            <Button
              main
              grow
              title={string('settleBill')}
              disabled={!saved || !on.onSettle}
              onPress={on.onSettle}
              style={styles.settle}
              textStyle={styles.words}
            />
          )}
        </Row>
      </Column>
    </View>
  )
}

/**
 * The keys must match the values of the state above, which also pick the text on the capsule.
 */
const tones = { paid: 'success', partiallyPaid: 'warning', unpaid: 'danger' }

/**
 * The head keeps its height from card to card: the name row has a minimum height with or without
 * the delete button, and the count row of an empty card is made transparent rather than left out.
 * The movable style must come after the one for dishes, because it narrows the same side padding.
 */
const styles = StyleSheet.create({
  head: { paddingLeft: u(16), paddingVertical: u(6), borderBottomWidth: 1, borderBottomColor: Colors.line },
  name: { minHeight: touch(48), paddingRight: u(4) },
  count: { paddingRight: u(16) },
  unseen: { opacity: 0 },
  empty: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: u(56) },
  dishes: { paddingHorizontal: u(16) },
  movable: { gap: u(8), paddingHorizontal: u(12), paddingVertical: u(12) },
  fees: { paddingVertical: u(12) },
  foot: { padding: u(16), paddingTop: u(12), borderTopWidth: 1, borderTopColor: Colors.line },
  label: { maxWidth: '50%', flexWrap: 'wrap', rowGap: 0 },
  words: { textTransform: 'capitalize' },
  settle: { minHeight: touch(60) },
})
