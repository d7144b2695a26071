/*
 * Shows which apps can pay: a footer with a few names and a link, and a grid with the full list.
 * Neither part keeps state, so the caller decides through viewMore whether the grid is on show.
 */
import { StyleSheet } from 'react-native'
import { Colors, isTablet, Styles, u } from '../../common/theme'
import { string } from '../../i18n'
import { Button, Grid, gutter, MyAppText, Row } from '../../ui'

/**
 * These names stand in the footer and also lead the grid. A name serves as the React key there, so
 * it must not be repeated in the list below.
 */
const bestKnown = ['Boost', 'Maybank', 'GrabPay', 'ShopeePay', "Touch 'n Go"]

// oxfmt-ignore
const others = [
  'Affin Bank', 'Agrobank', 'Alliance Bank', 'AmBank', 'Bank Islam', 'Bank Muamalat', 'Bank Rakyat', 'BigPay', 'BSN',
  'CIMB', 'Hong Leong Bank', 'HSBC', 'MBSB Bank', 'OCBC', 'Public Bank', 'RHB', 'Setel', 'Standard Chartered', 'UOB',
]

/** The banking and wallet apps that read a DuitNow code. */
export function SupportedPayments() {
  return (
    <Grid columns={isTablet ? 4 : 2} gap={isTablet ? 12 : 8} style={styles.all}>
      {[...bestKnown, ...others].map((name) => (
        <MyAppText key={name} center size={16} weight="bold" tone="ink" style={[Styles.card, styles.tile]}>
          {name}
        </MyAppText>
      ))}
    </Grid>
  )
}

/**
 * The link reports the opposite of the current value, and its title follows once the caller passes
 * the new value back.
 */
export function DuitNowFooter({ viewMore, setViewMore }: { viewMore: boolean; setViewMore(more: boolean): void }) {
  return (
    <Row gap={8} style={styles.footer}>
      <MyAppText size={14} tone="quiet" style={styles.heading}>
        {string('walletSupportHeading')}
      </MyAppText>
      {bestKnown.map((name) => (
        <MyAppText key={name} size={14} weight="bold" tone="ink" style={[Styles.card, styles.chip]}>
          {name}
        </MyAppText>
      ))}
      <Button
        kind="link"
        title={string(viewMore ? 'viewLess' : 'viewMore')}
        onPress={() => setViewMore(!viewMore)}
        style={styles.link}
      />
    </Row>
  )
}

/**
 * The automatic left margin pushes the link to the far end of its row, also after the names have
 * wrapped.
 */
const styles = StyleSheet.create({
  all: { padding: gutter },
  tile: { paddingVertical: u(isTablet ? 20 : 6) },
  footer: {
    flexWrap: 'wrap',
    paddingHorizontal: gutter,
    paddingVertical: u(12),
    borderTopWidth: 1,
    borderTopColor: Colors.line,
  },
  heading: { maxWidth: '100%' },
  chip: { paddingHorizontal: u(12), paddingVertical: u(7) },
  link: { marginLeft: 'auto' },
})
