/*
 * Shows one printer with its address, its state and the counters that print there, and offers to
 * connect it when it is away. The store holds one address for the last retry and one flag for any
 * retry under way. The row adds a local mark, so that it still shows as connecting after another
 * row has taken over that address.
 */
import { RotateCw } from 'lucide-react'
import { Fragment, useState } from 'react'
import { StyleSheet } from 'react-native'
import { isBluetoothPrinter } from '../../common/printerAddress'
import { Colors, isTablet } from '../../common/theme'
import { ActionTypes, useAppDispatch, useAppSelector, type PrinterListEntry } from '../../store'
import { Button, Capsule, Column, MyAppText, Row, useString } from '../../ui'
import { StatusCard } from '../StatusCard'

/**
 * Keyed by the same three states that StatusCard gets, so the card and its capsule can't disagree.
 */
const capsules = {
  busy: { type: 'warning', text: 'connecting' },
  fine: { type: 'success', text: 'connected' },
  failing: { type: 'danger', text: 'notConnected' },
} as const

/** What stands in place of "Not Connected" where the printer says itself what it needs. */
const needs = { paper: 'noPaper', cover: 'coverOpen', fault: 'printerJammed' } as const

export function PrinterStatusRow({ ip, printer }: { ip: string; printer: PrinterListEntry }) {
  const { counter_name, disabled_counter_name, isConnected, trouble } = printer
  const string = useString()
  const dispatch = useAppDispatch()
  const isAnyAsked = useAppSelector(({ user }) => user.printerConnecting)
  const isLastAsked = useAppSelector(({ user }) => user.printerIPForRetry === ip)
  // A row that was asked about before the last one keeps its mark until the first answer.
  const [isMarked, mark] = useState(false)
  // Drops the mark during rendering once no retry is under way. Otherwise it would light up again
  // at the next retry of a different printer.
  if (isMarked && !isAnyAsked) mark(false)
  const isConnecting = isAnyAsked && (isMarked || isLastAsked)
  // A retry under way outranks the known connection.
  const state = isConnecting ? 'busy' : isConnected ? 'fine' : 'failing'
  const { type, text } = capsules[state]
  // Trouble is named just in the failing state: 'paper' gives 'noPaper', but while connecting the
  // capsule says so instead.
  const title = string(state === 'failing' && trouble ? needs[trouble] : text)

  // The store is set before the mark, since a render that met the mark with the flag still off
  // would take it away again.
  const connect = () => {
    dispatch({ type: ActionTypes.SET_PRINTER_IP_FOR_RETRY, payload: ip })
    dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: true })
    mark(true)
  }
  const style = !isTablet && styles.wide
  const button = <Button kind="outline" icon={RotateCw} title={string('connect')} onPress={connect} style={style} />

  // The button stays during a retry, because it depends on isConnected alone. The address of a
  // network printer is cut at the first colon, which hides a port, whereas a Bluetooth address has
  // colons of its own and is shown whole.
  return (
    <StatusCard state={state} action={!isConnected && button}>
      <Column gap={4}>
        <Row gap={8} style={styles.wraps}>
          <MyAppText size={14} tone="quiet">
            {isBluetoothPrinter(ip) ? `${string('addressLabel')}: ${ip}` : `${string('IP')}: ${ip.split(':')[0]}`}
          </MyAppText>
          <Capsule type={type} title={title} style={styles.capsule} />
        </Row>
        <MyAppText size={18} weight="bold" tone="ink">
          {counter_name.map((name, position) => (
            <Fragment key={position}>
              {position > 0 && ', '}
              {disabled_counter_name.includes(name) ? (
                <MyAppText size={18} weight="bold" style={struck}>
                  {name}
                </MyAppText>
              ) : (
                name
              )}
            </Fragment>
          ))}
        </MyAppText>
      </Column>
    </StatusCard>
  )
}

const styles = StyleSheet.create({
  wide: { width: '100%' },
  wraps: { flexWrap: 'wrap' },
  capsule: { backgroundColor: Colors.white },
  struck: { color: Colors.hint, textDecorationLine: 'line-through' },
})

/** How the name of a disabled counter looks. */
export const { struck } = styles
