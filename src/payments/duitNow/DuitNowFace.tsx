/*
 * Draws the DuitNow popup for both kinds of code, with the texts chosen by mode and the code,
 * amount and buttons supplied by the caller. Its one piece of state decides whether the body shows
 * the guide beside the code or the list of supported apps. The footer switches between the two and
 * is placed differently on tablet and phone. Closing the popup also clears the customer display.
 */
import { ScanQrCode } from 'lucide-react'
import { useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, u } from '../../common/theme'
import { string } from '../../i18n'
import { customerDisplay } from '../../platform/customerDisplay'
import { useAppDispatch } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Column, gutter, Icon, MyAppText, Popup, Row } from '../../ui'
import { Sign } from '../methods/PaymentModeRow'
import { QRCodeView } from './QRCodeView'
import { DuitNowFooter, SupportedPayments } from './SupportedPayments'

interface DuitNowFaceProps {
  mode: keyof typeof modes
  qrData: string | null
  /** A payment is being stored. */
  isBusy?: boolean
  /** Stands under the code. */
  children: ReactNode
}

export const duitNowSign = { icon: ScanQrCode, color: '#c2497a' }

/**
 * Steps are matched to the headings below by position, so a mode needs as many steps as there are
 * headings. The literal types let the keys be passed to string().
 */
const modes = {
  dynamic: {
    title: AppConstants.duitNow,
    steps: ['step1Description', 'step2Description', 'step3Description'],
    points: ['paymentRetry', 'scanFailure', 'maybankUsage', 'refundPolicy'],
  },
  static: {
    title: AppConstants.boostDuitNowPaymentMethod,
    steps: ['staticQRCodeSubHeading1', 'staticQRCodeSubHeading2', 'staticQRCodeSubHeading3'],
    points: ['ThingsToRemPoint1', 'ThingsToRemPoint2', 'ThingsToRemPoint3'],
  },
} as const

const headings = ['step1Heading', 'step2Heading', 'step3Heading'] as const

/** The code beside what the guest has to do. On a phone the code comes first: it is scanned off the waiter's hand. */
export function DuitNowFace({ mode, qrData, isBusy, children }: DuitNowFaceProps) {
  const dispatch = useAppDispatch()
  const [viewMore, setViewMore] = useState(false)
  // A generated code is also shown on the customer display. Hiding the popup alone would leave it
  // there for a guest to scan, so both are done together.
  const exitHandler = () => {
    dispatch(setPopupVisible('duitNowVisible', false))
    customerDisplay.clear()
  }
  // Built once and placed by device: below the scroll area on a tablet, where it stays in view,
  // and inside it on a phone, where it scrolls along.
  const footer = <DuitNowFooter viewMore={viewMore} setViewMore={setViewMore} />
  const lead = <Sign {...duitNowSign} size={36} />

  // The key on the ScrollView changes with viewMore, which mounts it afresh, so the other content
  // starts at the top instead of at the old scroll position.
  return (
    <Popup
      title={modes[mode].title}
      header={{ lead, subHeading: string('duitNowSubHeading'), style: styles.header }}
      width={1040}
      height={isTablet ? 700 : 800}
      scrolls={false}
      loading={isBusy}
      onClose={exitHandler}
    >
      <ScrollView key={String(viewMore)} contentContainerStyle={styles.content}>
        {!viewMore && (
          <View style={styles.body}>
            <Guide mode={mode} />
            <View style={styles.scan}>
              <QRCodeView qrCodeValue={qrData} size={codeSize} />
              <Column gap={8} style={styles.action}>
                {children}
              </Column>
            </View>
          </View>
        )}
        {!isTablet && footer}
        {viewMore && <SupportedPayments />}
      </ScrollView>
      {isTablet && footer}
    </Popup>
  )
}

function Guide({ mode }: Pick<DuitNowFaceProps, 'mode'>) {
  return (
    <Column gap={12} grow={isTablet} style={styles.guide}>
      <MyAppText size={20} weight="bold" tone="ink">
        {string('howItWorks')}
      </MyAppText>
      {modes[mode].steps.map((step, position) => (
        <View key={step}>
          <MyAppText size={16} weight="bold" tone="ink">
            {string(headings[position])}
          </MyAppText>
          <MyAppText size={16} tone="quiet">
            {string(step).trim()}
          </MyAppText>
        </View>
      ))}
      <InfoContainer mode={mode} />
    </Column>
  )
}

/**
 * The warning sign appears for the static code only, where the guest types the amount and staff
 * confirm that it arrived.
 */
function InfoContainer({ mode }: Pick<DuitNowFaceProps, 'mode'>) {
  return (
    <Column gap={4} style={styles.reminder}>
      <Row gap={8}>
        {mode === 'static' && <Icon name="warning" size={u(20)} color={Colors.amberInk} />}
        <MyAppText size={16} weight="bold" tone="ink">
          {string('thingsToRemember')}
        </MyAppText>
      </Row>
      {modes[mode].points.map((point) => (
        <MyAppText key={point} size={14}>
          {string(point)}
        </MyAppText>
      ))}
    </Column>
  )
}

/**
 * Must stand above the styles, which read it as they are created. The column under the code takes
 * the same width, so buttons line up with its edges.
 */
const codeSize = u(isTablet ? 360 : 270)

/**
 * The guide comes first in the markup. On a phone column-reverse therefore puts the code above it,
 * while a tablet's row keeps the guide on the left.
 */
const styles = StyleSheet.create({
  header: { paddingVertical: u(8) },
  content: { flexGrow: 1 },
  body: { flexGrow: 1, flexDirection: isTablet ? 'row' : 'column-reverse' },
  guide: { padding: gutter },
  reminder: { marginTop: u(8), padding: u(14), borderRadius: u(8), backgroundColor: Colors.blueTint },
  scan: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: u(20),
    paddingHorizontal: u(28),
    paddingVertical: u(24),
    backgroundColor: Colors.qrBG,
  },
  action: { width: codeSize },
})
