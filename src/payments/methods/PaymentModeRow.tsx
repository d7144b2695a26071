/*
 * Draws one pressable row of the payment panel, and fits it to a way and to the state of the
 * network. Offline, a way's row is either disabled with a reason, or stays pressable and answers
 * with a tooltip, or works as usual, depending on what the way declares.
 */
import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, Styles, touch, u } from '../../common/theme'
import { string } from '../../i18n'
import { useAppSelector } from '../../store'
import { Column, Icon, MyAppText, Touchable, useTooltip, type IconName } from '../../ui'
import type { Way } from './way'

interface PaymentModeRowProps {
  title: string
  icon: IconName
  color: string
  endIcon?: IconName
  /** What it holds is shown below it, and a press leads back. */
  isOpen?: boolean
  /** Why it is off. */
  disableReason?: string
  onPress(): void
  children?: ReactNode
}

export function PaymentModeRow(props: PaymentModeRowProps) {
  // The default icon also applies when WayRow passes endIcon as undefined, as it does for a way
  // that has none of its own.
  const { title, icon, color, endIcon = 'right', isOpen, disableReason, onPress, children } = props
  // Only undefined leaves the row on; an empty reason would still switch it off.
  const isOff = disableReason !== undefined
  return (
    <Touchable disabled={isOff} aria-expanded={isOpen} onPress={onPress} style={[Styles.card, styles.row]}>
      {isOpen && <Icon name="back" size={u(24)} />}
      <Sign icon={icon} color={isOff ? Colors.hint : color} size={36} />
      <Column grow>
        <MyAppText size={16} weight="medium" tone={isOff ? 'quiet' : 'ink'}>
          {title}
        </MyAppText>
        {isOff && (
          <MyAppText size={12} tone="quiet">
            {disableReason}
          </MyAppText>
        )}
      </Column>
      {!isOpen && <Icon name={endIcon} size={u(24)} color={Colors.darkGray} />}
      {children}
    </Touchable>
  )
}

export function WayRow({ way, onSelect }: { way: Way; onSelect(): void }) {
  const { title, icon, color, endIcon, offlineTooltip } = way
  // Any falsy netStatus counts as offline, here and in useOfflineReason.
  const isOffline = useAppSelector(({ user }) => !user.netStatus)
  const [tooltip, showTooltip] = useTooltip()
  return (
    <PaymentModeRow
      {...{ icon, color, endIcon }}
      title={title()}
      disableReason={useOfflineReason(way)}
      onPress={isOffline && offlineTooltip ? () => showTooltip(string(offlineTooltip)) : onSelect}
    >
      {tooltip}
    </PaymentModeRow>
  )
}

/** Why a way is off just now. */
export function useOfflineReason({ offlineReason }: Way): string | undefined {
  // Selects the key and not the translated text. Null while online and undefined for a way without
  // offlineReason both end as undefined, which keeps the row on.
  const reason = useAppSelector((state) => (state.user.netStatus ? null : offlineReason?.(state)))
  return reason ? string(reason) : undefined
}

/** A picture on a tint of its own colour, which is given in six hexadecimal digits. */
export function Sign({ icon, color, size }: { icon: IconName; color: string; size: number }) {
  // The two added digits are the opacity: 1f is 31 of 255, about 12 percent. A named colour, or
  // one that already has an alpha part, would give an invalid value here.
  return (
    <View style={[styles.sign, { width: u(size), height: u(size), backgroundColor: `${color}1f` }]}>
      <Icon name={icon} size={u(size * 0.6)} color={color} />
    </View>
  )
}

const styles = StyleSheet.create({
  row: { minHeight: touch(56), flexDirection: 'row', alignItems: 'center', gap: u(12), paddingHorizontal: u(12) },
  sign: { alignItems: 'center', justifyContent: 'center', borderRadius: u(8) },
})
