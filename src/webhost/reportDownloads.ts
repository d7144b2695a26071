import axios from 'axios'
import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { backOfficeOf } from '../common/backOffice'
import { BridgeActions } from '../common/bridgeActions'
import { Config } from '../common/config'
import { reportOf } from '../common/failure'
import { today } from '../common/time'
import { string } from '../i18n'
import { inStaffWords } from '../net'
import { hostAdapter } from '../net/hostAdapter'
import { fetchFile, saveAndOpenFile } from '../platform/files'
import { addressBehindFrame } from '../platform/pageFrame'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import { textOf, type BridgeMessage, type HostedPage } from './hostedPage'
import { reportFileName, reportKinds } from './reportKinds'

/** Gets the file that a message asks for, saves it under the report's name and opens it. */
export async function getPDFFile(page: HostedPage, asked: BridgeMessage): Promise<void> {
  const isOfToday = asked.action === BridgeActions.k_download_inventory_report
  const message = isOfToday ? { ...asked, date: today() } : asked
  const address = await getPDFdata(message)
  page.show({ isBusy: false })
  if (address === null) return
  if (!URL.canParse(address) || !/^https?:/i.test(address)) return showToast(string('incorrectURL'))
  if (page.host.name === 'WebViewScreenOnline') showToast(string('openingFile'))
  const backOffice = backOfficeOf(Config, page.store.getState().user.country)
  await downloadPDF(addressBehindFrame(address, backOffice), message)
}

/** The file's address; null when there is none, and staff know why. Report services get no header of the session. */
async function getPDFdata(message: BridgeMessage): Promise<string | null> {
  const { service } = reportKinds[message.action!]
  if (!service) return textOf(message.url) || null
  const isCustom = message.action === BridgeActions.k_download_custom_report
  const method = textOf(message.method).toLowerCase() || 'post'
  try {
    const { data: reply } = await axios.request({
      adapter: hostAdapter,
      url: (isCustom && textOf(message.endpoint)) || AppConstants[service],
      method,
      data: method === 'get' || method === 'head' ? undefined : isCustom ? message.payload : message,
    })
    if ([200, 201].includes(Number(reply?.statusCode))) return typeof reply.data === 'string' ? reply.data : ''
    showToast(textOf(reply?.message) || string('somethingWentWrong'))
  } catch (error) {
    showToast(inStaffWords(error))
    // The failure itself holds the request, and with it the page's token.
    reportFailure('Report request', reportOf(error))
    jitsuFailure(JITSU_EVENTS.GET_PDF_DATA, error)
  }
  return null
}

async function downloadPDF(address: string, message: BridgeMessage): Promise<void> {
  try {
    saveAndOpenFile(await fetchFile(address), reportFileName(message, new URL(address)))
  } catch (error) {
    showToast(string('downloadFailed'))
    reportFailure('Report download', error)
    jitsuFailure(JITSU_EVENTS.DOWNLOAD_PDF, error)
  }
}
