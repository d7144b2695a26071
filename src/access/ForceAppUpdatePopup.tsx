/*
 * Shows a popup about a newer version and leads staff to the place where they get it. The version
 * can come from two sides: from the parent through `appUpdateData`, or from the popup's own
 * request when `internalApiCall` is set. Either is enough to bring it up. Its button calls
 * `openStore`, which takes the address from `storeLink`.
 */
import { useEffect, useState } from 'react'
import { Image, Linking, StyleSheet, View } from 'react-native'
import { JITSU_EVENTS, jitsuEvent, jitsuFailure } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { Config } from '../common/config'
import { Colors, Styles, u } from '../common/theme'
import { isNewerVersion } from '../common/versions'
import { apisRequestGet } from '../net'
import { device } from '../platform/device'
import { reportFailure } from '../platform/reportFailure'
import type { UpdatePopup } from '../platform/versionCheck'
import { restartApp } from '../platform/window'
import { Button, Column, gutter, MyAppText, Popup, PopupHeading, Row, useString } from '../ui'
import newRelease from './pictures/newRelease.svg'

interface ForceAppUpdatePopupProps {
  /** Whether the popup asks the server for a newer version by itself. */
  internalApiCall: boolean
  /** What the screen that shows the popup has found out. */
  appUpdateData?: UpdatePopup
  /**
   * Gets a function from the old data to the new. Without it, putting off has no effect.
   */
  setAppUpdateData?(change: (data: UpdatePopup) => UpdatePopup): void
}

/** Asks staff to install a newer version; only an optional one can be put off. */
export function ForceAppUpdatePopup({ internalApiCall, appUpdateData, setAppUpdateData }: ForceAppUpdatePopupProps) {
  const string = useString()
  const newerVersion = useNewerVersion(internalApiCall)
  // Clears just `visible` and keeps the rest of the parent's data. A version that the popup found
  // by itself is not touched, and would keep it open.
  const putOff = () => setAppUpdateData?.((data) => ({ ...data, visible: false }))
  if (!appUpdateData?.visible && !newerVersion) return null

  const footer = (
    <>
      {appUpdateData?.remindMeLater && (
        <Button main grow kind="outline" title={string('RemindMeLater')} onPress={putOff} />
      )}
      <Button main grow title={string('updateApp')} onPress={() => void openStore()} />
    </>
  )
  return (
    <Popup footer={footer}>
      <View style={styles.top}>
        <Image source={{ uri: newRelease }} resizeMode="contain" style={Styles.grow} />
      </View>
      <Column gap={12} style={styles.words}>
        <Row between gap={12}>
          <PopupHeading style={styles.heading}>{string('updateRequired')}</PopupHeading>
          <MyAppText size={14} weight="bold" tone="white" style={styles.version}>
            {appUpdateData?.versionCode || newerVersion}
          </MyAppText>
        </Row>
        <MyAppText size={16} tone="quiet">
          {string('updateRequiredSubHeading')}
        </MyAppText>
      </Column>
    </Popup>
  )
}

/** The version that the server names, when it is newer than this one. */
function useNewerVersion(isAsked: boolean): string {
  // Empty as long as no newer version is known, which the popup reads as nothing to show.
  const [version, setVersion] = useState('')
  useEffect(() => {
    if (!isAsked) return
    // A null answer, or a version that isn't newer, leaves the state empty. A failed request is
    // reported and doesn't disturb the screen.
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
  // The field is typed as unknown and checked here, since the server's answer is not verified. A
  // missing field or a number such as 12 gives null, which callers take as no version named.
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
    // Sent only after the link has opened, so a failed attempt counts as an error and not as
    // accepted. The popup stays up in both cases.
    jitsuEvent(JITSU_EVENTS.APP_UPDATE_ACCEPTED, { openUrl })
  } catch (error) {
    reportFailure('The update could not be started', error)
    jitsuFailure(JITSU_EVENTS.APP_UPDATE_ERROR, error)
  }
}

/**
 * The brand matters only off iOS, where it picks between two stores. An empty link makes
 * `openStore` restart the app.
 */
function storeLink(): string {
  if (device.platform === 'ios') return Config.appStoreLink
  return device.brand === AppConstants.IMIN ? Config.iMinStoreLink : Config.playStoreLink
}

const styles = StyleSheet.create({
  top: { height: u(232), padding: u(12), backgroundColor: Colors.appUpdateBg },
  words: { padding: gutter },
  heading: { flexShrink: 1, textAlign: 'left' },
  version: { paddingHorizontal: u(12), paddingVertical: u(4), borderRadius: 999, backgroundColor: Colors.danger },
})
