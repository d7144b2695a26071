/*
 * Makes placeholder screens: `notReadyYet` takes a title key and returns a component to register
 * in the real screen's place. What it shows depends on whether it is the root of the navigation. A
 * pushed screen gets a header with the title, while a root has nothing to go back to and offers a
 * log-out instead.
 */
import { StyleSheet, View } from 'react-native'
import { m, Styles } from '../common/theme'
import type { TextKey } from '../i18n'
import { navigation, type ScreenProps } from '../platform/navigation'
import { restartApp } from '../platform/window'
import { storedSession } from '../store'
import { CustomButton } from '../ui/CustomButton'
import { Header } from '../ui/Header'
import { MyAppText } from '../ui/MyAppText'
import { useString } from '../ui/useString'

/** Stands in for a screen until it is built: says which one it is and leads back. */
export function notReadyYet(titleKey: TextKey) {
  return function NotReadyYet({ componentId }: ScreenProps) {
    const string = useString()
    const isRoot = navigation.isRoot(componentId)
    return (
      <View style={Styles.containerWhiteBg}>
        {!isRoot && <Header componentId={componentId} title={string(titleKey)} />}
        <View style={styles.body}>
          {isRoot && <MyAppText style={styles.title}>{string(titleKey)}</MyAppText>}
          <MyAppText>{string('notReadyYet')}</MyAppText>
          {isRoot && <CustomButton title={string('logout')} width={200} onPress={leaveSession} />}
        </View>
      </View>
    )
  }
}

async function leaveSession(): Promise<void> {
  // Awaited before the restart, since the app could otherwise start again on the session that is
  // being left.
  await storedSession.remove()
  restartApp()
}

const styles = StyleSheet.create({
  body: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: m(16), padding: m(24) },
  title: { fontSize: m(24) },
})
