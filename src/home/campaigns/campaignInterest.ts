import { AppConstants } from '../../common/appConstants'
import type { Campaign } from '../../common/campaign'
import { nowInIso } from '../../common/clock'
import { string } from '../../i18n'
import { apiClient, type ReplyBody } from '../../net'
import { reportFailure } from '../../platform/reportFailure'
import { showToast } from '../../platform/toast'

/** Tells the server that the restaurant is interested. Staff hear of it when that isn't noted. */
export async function campaignInterest(campaign: Campaign | undefined): Promise<'noted' | 'refused' | 'failed'> {
  const body = { campaignId: campaign?.campaignParameters?.campaignId, date_time: nowInIso() }
  const outcome = await apiClient.post<ReplyBody | null>(AppConstants.createCampaignInterest, body).then(
    ({ data }) => (data?.status === 1 ? 'noted' : 'refused'),
    (error: Error) => {
      // The failure itself holds the request, and with it the session's token.
      reportFailure('campaignInterest', new Error(error.message))
      return 'failed' as const
    },
  )
  if (outcome !== 'noted') showToast(string('somethingWentWrong'))
  return outcome
}
