/*
 * Shows advice on reconnecting a printer as cards that fold open, from a fixed table of topics.
 * The screen holds which topic is open and passes that down; a press on a card's head comes back
 * up to it. Texts are kept as keys and translated when drawn, so the table can be built once,
 * outside any component.
 */
import { FileCheck, Pointer, Power, PrinterCheck, PrinterX, RotateCw, Router, Tablet, Wifi } from 'lucide-react'
import { Fragment, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import {
  Column,
  Disc,
  gutter,
  Icon,
  MyAppText,
  Popup,
  Row,
  ToolButton,
  Touchable,
  useString,
  type IconName,
  type Tint,
} from '../../ui'

interface Advice {
  /**
   * Serves as the React key too, so it must not occur twice within a topic.
   */
  desc: TextKey
  /** Signs that tell it step by step. */
  picture?: readonly (readonly [IconName, Tint])[]
}

/**
 * The title is also the React key of the card and has to differ between topics.
 */
interface Topic {
  title: TextKey
  icon: IconName
  advice: readonly Advice[]
}

/**
 * The order counts: the first topic is the one open at the start, and the signs of a picture are
 * read from left to right as steps.
 */
const topics: readonly Topic[] = [
  {
    title: 'reconnectPrinter',
    icon: 'print',
    advice: [
      { desc: 'point1', picture: [[PrinterX, 'red']] },
      {
        desc: 'point2',
        picture: [
          [Pointer, 'quiet'],
          [PrinterX, 'red'],
          [RotateCw, 'blue'],
        ],
      },
      {
        desc: 'point3',
        picture: [
          [Power, 'amber'],
          ['time', 'quiet'],
          ['print', 'blue'],
        ],
      },
      {
        desc: 'point4',
        picture: [
          [FileCheck, 'blue'],
          [PrinterCheck, 'green'],
        ],
      },
    ],
  },
  {
    title: 'checkYourWifiSettings',
    icon: Wifi,
    advice: [
      {
        desc: 'wifiPoint1',
        picture: [
          [Tablet, 'quiet'],
          [Router, 'blue'],
          [PrinterCheck, 'green'],
        ],
      },
      { desc: 'wifiPoint2' },
      { desc: 'wifiPoint3' },
    ],
  },
]

/** How to get a printer back. One of its cards is open at a time. */
export function ViewStepsMainScreen() {
  const string = useString()
  const dispatch = useAppDispatch()
  // Holds the topic object itself, not its title. That works because the table is made once and
  // its objects stay the same between renders. Null means that all cards are closed.
  const [open, setOpen] = useState<Topic | null>(topics[0])
  // A press on the open card closes it, and a press on another one moves the opening there, which
  // closes the first without further ado.
  const toggle = (topic: Topic) => setOpen(topic === open ? null : topic)
  // Serves the arrow in the header and the popup's own closing alike. It lowers this screen's flag
  // and touches no other popup.
  const back = () => dispatch(setPopupVisible('viewStepsScreenVisible', false))
  return (
    <Popup
      width={778}
      height={760}
      title={string('howToReconnectPrinterTitle')}
      header={{ showBorderBottom: false, lead: <ToolButton icon="back" label={string('back')} onPress={back} /> }}
      onClose={back}
    >
      <Column gap={12} style={styles.page}>
        <MyAppText size={16} tone="quiet">
          {string('howToReconnectPrinterSubTitle')}
        </MyAppText>
        {topics.map((topic) => (
          <Card key={topic.title} topic={topic} isOpen={topic === open} onPress={() => toggle(topic)} />
        ))}
      </Column>
    </Popup>
  )
}

/**
 * Keeps no state of its own. The advice is rendered just while the card is open, so a closed card
 * is its head alone, and aria-expanded tells a screen reader which it is.
 */
function Card({ topic, isOpen, onPress }: { topic: Topic; isOpen: boolean; onPress(): void }) {
  const string = useString()
  return (
    <View style={Styles.card}>
      <Touchable aria-expanded={isOpen} onPress={onPress} style={styles.head}>
        <Icon name={topic.icon} size={u(24)} />
        <MyAppText size={16} weight="bold" tone="ink" style={Styles.grow}>
          {string(topic.title)}
        </MyAppText>
        <MyAppText size={14} weight="medium" tone="blue" style={styles.toggle}>
          {string(isOpen ? 'hideSteps' : 'showSteps')}
        </MyAppText>
        <Icon name={isOpen ? 'up' : 'down'} size={u(20)} color={Colors.blueInk} />
      </Touchable>
      {isOpen && (
        <Column gap={12} style={styles.advice}>
          {topic.advice.map((advice) => (
            <InfoView key={advice.desc} {...advice} />
          ))}
        </Column>
      )}
    </View>
  )
}

/**
 * Arrows stand between signs, not before the first: three signs get two arrows, and the single
 * sign of 'point1' gets none. Advice without a picture, such as 'wifiPoint2', is its text alone.
 */
function InfoView({ desc, picture }: Advice) {
  const string = useString()
  return (
    <Column gap={8}>
      <MyAppText size={16}>{string(desc)}</MyAppText>
      {picture && (
        <Row gap={8} style={styles.picture}>
          {picture.map(([icon, tone], step) => (
            <Fragment key={step}>
              {step > 0 && <Icon name="right" size={u(20)} color={Colors.hint} />}
              <Disc size={48} icon={icon} tone={tone} />
            </Fragment>
          ))}
        </Row>
      )}
    </Column>
  )
}

/**
 * The limit on toggle keeps a long translation of the show or hide label from squeezing the
 * topic's title, which takes the space that is left.
 */
const styles = StyleSheet.create({
  page: { paddingHorizontal: gutter, paddingVertical: u(16), borderTopWidth: 1, borderTopColor: Colors.line },
  head: { minHeight: touch(56), flexDirection: 'row', alignItems: 'center', gap: u(8), padding: u(12) },
  toggle: { maxWidth: '30%', textAlign: 'right' },
  advice: { padding: u(16), borderTopWidth: 1, borderTopColor: Colors.line },
  picture: { paddingLeft: u(12) },
})
