/*
 * Explains how a payment is found on the card terminal, and offers that explanation to staff.
 * HowToOffer opens the popup by setting a flag in the store, and the popup clears the same flag
 * when it closes. The steps are a constant table of text keys, from which every row builds both
 * its sentence and the terminal's picture.
 */
import { SmartphoneNfc } from 'lucide-react'
import { useState } from 'react'
import { StyleSheet } from 'react-native'
import { Colors, isTablet, Shadows, Styles, u } from '../../common/theme'
import { string, type TextKey } from '../../i18n'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Button, Column, gutter, MyAppText, Popup, Row, Ruled } from '../../ui'
import { Sign } from '../methods/PaymentModeRow'
import { TerminalPicture } from './TerminalPicture'

/** How staff call a payment up on the terminal, step by step. */
export function PineLabInfoDetail() {
  const dispatch = useAppDispatch()
  const close = () => dispatch(setPopupVisible('openPineLabInfoDetailVisible', false))
  return (
    <Popup title={string('pineLabInfoMsg')} width={778} onClose={close}>
      <Ruled style={styles.steps}>
        {steps.map((step) => (
          <PineInfoRow key={step.title} {...step} />
        ))}
      </Ruled>
    </Popup>
  )
}

/** Offers those steps beside the countdown. Once declined it keeps its room, so that no button moves. */
export function HowToOffer() {
  const dispatch = useAppDispatch()
  // Kept in the component, so the offer is back when it is mounted anew.
  const [isDeclined, setDeclined] = useState(false)
  const open = () => dispatch(setPopupVisible('openPineLabInfoDetailVisible', true))
  return (
    <Column gap={12} style={[styles.offer, isDeclined && styles.unseen]}>
      <Row gap={16}>
        <Sign icon={SmartphoneNfc} color={Colors.blueInk} size={36} />
        <MyAppText size={16} weight="medium" tone="ink" style={Styles.grow}>
          {string('pineLabInfoMsg')}
        </MyAppText>
      </Row>
      <Row gap={12}>
        <Button grow kind="plain" title={string('noIknow')} onPress={() => setDeclined(true)} />
        <Button grow kind="outline" title={string('yesIwantToSee')} onPress={open} />
      </Row>
    </Column>
  )
}

interface Step {
  /**
   * Also serves as the row's React key, so no two steps may share it.
   */
  title: TextKey
  /** They make one sentence. Every second one is what the terminal's display shows, word for word. */
  words: readonly TextKey[]
  /** What the picture of the terminal shows if none of the words does. */
  display?: string
}

/**
 * The order of the words carries meaning: a key put in or taken out midway swaps plain and bold
 * for those behind it. In step2 the only name is 'cloudBasedTx', at position 1; step5 has two,
 * 'sale' at 1 and 'upiSale' at 3. Steps with a single key have no name and therefore bring a
 * display.
 */
const steps: readonly Step[] = [
  { title: 'step1', words: ['step1Info'], display: '•••' },
  { title: 'step2', words: ['select', 'cloudBasedTx', 'step2Info'] },
  { title: 'step3', words: ['select', 'getOpenTxn', 'step2Info'] },
  { title: 'step4', words: ['step4Info'], display: 'OK' },
  { title: 'step5', words: ['step5InfoOne', 'sale', 'step5InfoTwo', 'upiSale', 'step5InfoThree'] },
  { title: 'step6', words: ['step6Info'], display: 'QR / )))' },
]

/**
 * Positions count from 0, so a sentence has to begin with plain words, even if a name is what
 * matters in it.
 */
const isName = (position: number) => position % 2 === 1

/**
 * A given display wins over the names; otherwise the picture gets one line for each name, so two
 * for step5. The space after each text keeps the pieces of the sentence apart.
 */
function PineInfoRow({ title, words, display }: Step) {
  const texts = words.map((key) => string(key))
  return (
    <Row gap={16} style={styles.step}>
      <Column grow gap={4}>
        <MyAppText size={18} weight="bold" tone="ink">
          {string(title)}
        </MyAppText>
        <MyAppText size={16}>
          {texts.map((text, position) =>
            isName(position) ? <MyAppText key={text} size={16} weight="bold">{`${text} `}</MyAppText> : `${text} `,
          )}
        </MyAppText>
      </Column>
      <TerminalPicture lines={display ? [display] : texts.filter((_, position) => isName(position))} height={u(152)} />
    </Row>
  )
}

/**
 * The unseen style relies on the web's visibility, which takes no presses but leaves the box in
 * the layout; the cast gets it past React Native's style types.
 */
const styles = StyleSheet.create({
  steps: { paddingHorizontal: gutter },
  step: { paddingVertical: u(4) },
  offer: {
    marginHorizontal: isTablet ? 0 : u(12),
    paddingHorizontal: gutter,
    paddingVertical: u(16),
    borderRadius: u(12),
    backgroundColor: Colors.white,
    boxShadow: Shadows.over,
  },
  unseen: { visibility: 'hidden' } as object,
})
