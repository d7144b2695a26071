import { useEffect, useState } from 'react'
import { Image, Linking, StyleSheet, View } from 'react-native'
import { JITSU_EVENTS, jitsuEvent, jitsuFailure } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { Config } from '../common/config'
import { isTablet } from '../common/screen'
import { Colors, font, h, m, v } from '../common/theme'
import { isNewerVersion } from '../common/versions'
import { apisRequestGet } from '../net'
import { device } from '../platform/device'
import { reportFailure } from '../platform/reportFailure'
import type { UpdatePopup } from '../platform/versionCheck'
import { restartApp } from '../platform/window'
import { CustomButton, MyAppText, PopupContainer, PopupHeading, useString } from '../ui'
import newRelease from './pictures/newRelease.svg'

interface ForceAppUpdatePopupProps {
  /** Whether the popup asks the server for a newer version by itself. */
  internalApiCall: boolean
  /** What the screen that shows the popup has found out. */
  appUpdateData?: UpdatePopup
  setAppUpdateData?(change: (data: UpdatePopup) => UpdatePopup): void
}

/** Asks staff to install a newer version; only an optional one can be put off. */
export function ForceAppUpdatePopup({
  internalApiCall,
  appUpdateData,
  setAppUpdateData,
}: ForceAppUpdatePopupProps) {
  const string = useString()
  const newerVersion = useNewerVersion(internalApiCall)
  const putOff = () => setAppUpdateData?.((data) => ({ ...data, visible: false }))
  const buttonWidth = appUpdateData?.remindMeLater ? styles.half : styles.whole

  return (
    <PopupContainer isOpen={Boolean(appUpdateData?.visible || newerVersion)}>
      <View style={styles.card}>
        <View style={styles.top}>
          <Image source={{ uri: newRelease }} resizeMode="contain" style={styles.picture} />
        </View>
        <View style={styles.bottom}>
          <View style={styles.titles}>
            <PopupHeading style={styles.heading}>{string('updateRequired')}</PopupHeading>
            <MyAppText style={[styles.version, font.bold]}>{appUpdateData?.versionCode || newerVersion}</MyAppText>
          </View>
          <MyAppText>{string('updateRequiredSubHeading')}</MyAppText>
          <View style={styles.buttons}>
            {appUpdateData?.remindMeLater && (
              <CustomButton outline title={string('RemindMeLater')} onPress={putOff} otherStyles={buttonWidth} />
            )}
            <CustomButton title={string('updateApp')} onPress={openStore} otherStyles={buttonWidth} />
          </View>
        </View>
      </View>
    </PopupContainer>
  )
}

/** The version that the server names, when it is newer than this one. */
function useNewerVersion(isAsked: boolean): string {
  const [version, setVersion] = useState('')
  useEffect(() => {
    if (!isAsked) return
    fetchVersion()
      .then((latest) => latest && isNewerVersion(latest, device.appVersion) && setVersion(latest))
      .catch((error: unknown) => reportFailure('ForceAppUpdatePopup: version', error))
  }, [isAsked])
  return version
}

/** The version that the server wants every device to have. */
export async function fetchVersion(): Promise<string | null> {
  const address = device.platform === 'ios' ? AppConstants.partnerIosVersion : AppConstants.partnerAndroidVersion
  const { data } = await apisRequestGet<{ data: { version_no?: unknown } }>(address, false)
  const version = data?.data?.version_no
  return typeof version === 'string' ? version : null
}

async function openStore(): Promise<void> {
  const openUrl = storeLink()
  // Where no store is named, the device's own host has the new version ready.
  if (!openUrl) return restartApp()
  try {
    await Linking.canOpenURL(openUrl)
    await Linking.openURL(openUrl)
    jitsuEvent(JITSU_EVENTS.APP_UPDATE_ACCEPTED, { openUrl })
  } catch (error) {
    reportFailure('AppUpdate onUpdate Line 70', error)
    jitsuFailure(JITSU_EVENTS.APP_UPDATE_ERROR, error)
  }
}

function storeLink(): string {
  if (device.platform === 'ios') return Config.appStoreLink
  return device.brand === AppConstants.IMIN ? Config.iMinStoreLink : Config.playStoreLink
}

const widest = device.platform === 'ios' ? 499 : 530

const styles = StyleSheet.create({
  card: {
    width: isTablet ? h(widest) : '90%',
    overflow: 'hidden',
    borderRadius: m(16),
    backgroundColor: Colors.white,
  },
  top: { height: v(232), alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.appUpdateBg },
  picture: { width: '100%', height: '90%' },
  bottom: { gap: v(12), padding: h(24) },
  titles: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: h(12) },
  heading: { flexShrink: 1, textAlign: 'left' },
  version: {
    paddingHorizontal: h(12),
    paddingVertical: v(4),
    borderRadius: m(14),
    fontSize: m(15),
    color: Colors.white,
    backgroundColor: Colors.danger,
  },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginTop: v(12) },
  whole: { width: '100%' },
  half: { width: '48%' },
})
