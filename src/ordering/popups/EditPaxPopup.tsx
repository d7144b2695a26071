import { useRef, useState } from 'react'
import { StyleSheet, View, type TextInput } from 'react-native'
import { Colors, font, isTablet, Shadows, Styles, touch, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { TypedInput } from '../../platform/TypedInput'
import { Button, CloseButton, MyAppText, PopupContainer, Row, Touchable, useCountField, useString } from '../../ui'

interface EditPaxPopupProps {
  /** An order without a count has 0 guests. */
  pax: number | null | undefined
  setPAX(pax: number): void
  isVisible: boolean
  setPAXModalVisible(isVisible: false): void
  /** What has ended the order meanwhile, in place of the answer. */
  refusal?: TextKey | null
  /** The popup is a question on the way to an order, and its answer goes on with `createOrderHandler`. */
  isOrderFlow: boolean
  createOrderHandler?(): void
}

/** Asks how many guests there are. It writes nothing itself. */
export function EditPaxPopup({ isVisible, ...props }: EditPaxPopupProps) {
  return isVisible && <PaxForm {...props} />
}

function PaxForm(props: Omit<EditPaxPopupProps, 'isVisible'>) {
  const { pax, setPAX, setPAXModalVisible, refusal, isOrderFlow, createOrderHandler } = props
  const string = useString()
  // Another till may change the guests too, but not what is being typed.
  const [typed, setTyped] = useState<number | null>(null)
  const count = typed ?? pax ?? 0
  const canSave = count > 0 && !refusal
  const close = () => setPAXModalVisible(false)
  const save = () => {
    if (!canSave) return
    setPAX(count)
    close()
    if (isOrderFlow) createOrderHandler?.()
  }
  return (
    <PopupContainer isOpen onRequestClose={close}>
      <View style={styles.card}>
        <Row gap={12} style={styles.header}>
          <CloseButton onPress={close} />
          <MyAppText size={isTablet ? 24 : 20} weight="bold" tone="ink" style={styles.title}>
            {string('enterPax')}
          </MyAppText>
          <Button main title={string(refusal ?? 'save')} disabled={!canSave} onPress={save} style={styles.save} />
        </Row>
        <PaxInput pax={count} setPax={setTyped} onSubmit={save} />
      </View>
    </PopupContainer>
  )
}

/** Drawn as a table with a seat at each side; the number of guests stands on the table. */
function PaxInput({ pax, setPax, onSubmit }: { pax: number; setPax(pax: number): void; onSubmit(): void }) {
  const string = useString()
  const input = useRef<TextInput>(null)
  const { field, isWrong } = useCountField({ count: pax, onCount: setPax, most: mostGuests })
  const ink = pax ? [font.bold, styles.given] : [font.regular, styles.notGiven]
  return (
    <View style={styles.floor}>
      <View style={[styles.seat, { left: -seat / 2 }]} />
      <View style={[styles.seat, { right: -seat / 2 }]} />
      <Touchable unseen role="none" tabIndex={-1} onPress={() => input.current?.focus()} style={styles.table}>
        <TypedInput
          {...field}
          ref={input}
          autoFocus
          aria-label={string('pax')}
          placeholder="0"
          placeholderTextColor={Colors.hint}
          onSubmitEditing={onSubmit}
          style={[styles.count, ink, { width: u(44) * (field.value.length || 1) + u(4) }, isWrong && Styles.wrong]}
        />
        <MyAppText size={24} style={ink}>
          {string('pax')}
        </MyAppText>
      </Touchable>
    </View>
  )
}

const mostGuests = 999

const seat = u(120)

const styles = StyleSheet.create({
  // In the middle on a phone too: the keyboard takes the lower half.
  card: {
    width: u(508),
    maxWidth: '94%',
    overflow: 'hidden',
    borderRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  header: { padding: u(12), borderBottomWidth: 1, borderBottomColor: Colors.line },
  title: { flex: 1 },
  save: { minWidth: u(isTablet ? 140 : 104) },
  floor: {
    height: u(isTablet ? 240 : 176),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.mist,
  },
  seat: { position: 'absolute', width: seat, height: seat, borderRadius: 999, backgroundColor: Colors.line },
  table: {
    width: '56%',
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'center',
    gap: u(8),
    paddingVertical: u(24),
    borderWidth: 1,
    borderRadius: u(12),
    borderColor: Colors.primaryBlue,
    backgroundColor: Colors.white,
    boxShadow: `0 0 0 3px ${Colors.blueTint}`,
  },
  count: {
    minWidth: touch(44),
    maxWidth: '100%',
    fontSize: u(64),
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  given: { color: Colors.black },
  notGiven: { color: Colors.hint },
})
