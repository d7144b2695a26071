import { StyleSheet, View } from 'react-native'
import { Colors, isTablet, u } from '../../common/theme'
import { Capsule, Icon, MyAppText, Row, useString } from '../../ui'

interface VariantsSubHeadingProps {
  title: string
  chosen: number
  min: number
  max: number
  isOptional: boolean
  /** A group of options, not the add-ons. */
  isVariant?: boolean
  submitted?: boolean
}

/** A group's name, how many of it are chosen, and how many may or must be. */
export function VariantsSubHeading(props: VariantsSubHeadingProps) {
  const { title, chosen, min, max, isOptional, isVariant, submitted } = props
  const string = useString()
  const isLacking = submitted && chosen < min
  const limit = isOptional ? max : min
  const rule = isOptional ? string('selectAtMax') : `* ${string('selectAtleast')}`
  const ink = isLacking ? ({ tone: 'red', weight: 'bold' } as const) : ({ tone: 'quiet' } as const)
  return (
    <View>
      <Row gap={isTablet ? 12 : 6}>
        <MyAppText size={isTablet ? 18 : 16} weight="bold" tone="ink" style={styles.title}>
          {title}
        </MyAppText>
        <MyAppText money size={isTablet ? 16 : 14} weight="medium" {...ink}>{`${chosen}/${max}`}</MyAppText>
        <Icon name={isLacking ? 'alert' : 'done'} size={u(22)} color={isLacking ? Colors.redInk : Colors.green} />
        <Row gap={isTablet ? 12 : 6} style={styles.capsules}>
          {isVariant && <Capsule type="warning" title={string('variants')} />}
          <Capsule type={isOptional ? 'success' : 'danger'} title={string(isOptional ? 'optional' : 'required')} />
        </Row>
      </Row>
      {limit > 0 && (
        <MyAppText size={14} {...ink}>{`${rule} ${limit} ${string(limit > 1 ? 'options' : 'option')}`}</MyAppText>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flexShrink: 1 },
  capsules: { marginLeft: 'auto' },
})
