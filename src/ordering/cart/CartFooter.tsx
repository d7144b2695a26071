import { HandCoins } from 'lucide-react'
import { StyleSheet } from 'react-native'
import { OrderType } from '../../common/orderStatus'
import { u } from '../../common/theme'
import { useAppSelector } from '../../store'
import { selectOrderType } from '../../store/selectors/prices'
import { IconButton, useString } from '../../ui'
import { useOrderTaking } from '../creation/useOrderTaking'
import { Foot, FootButton } from '../Foot'

/** Guests who dine in may pay later; every other order is settled as it is created. */
export function CartFooter() {
  const string = useString()
  const taking = useOrderTaking()
  const isDineIn = useAppSelector(selectOrderType) === OrderType.DineIn
  const settle = { title: string('settle'), onPress: () => taking.settle() }
  const createOrder = { title: string('createOrder'), onPress: () => taking.createOrder() }
  return (
    <Foot>
      <IconButton icon="delete" title={string('exit')} onPress={taking.leave} style={[styles.tile, styles.apart]} />
      {isDineIn && <IconButton primary icon={HandCoins} {...settle} style={styles.tile} />}
      <FootButton kind="go" {...(isDineIn ? createOrder : settle)} />
    </Foot>
  )
}

const styles = StyleSheet.create({
  tile: { width: u(80) },
  // It throws the cart away.
  apart: { marginRight: u(12) },
})
