/*
 * Decides whether a campaign's banner is due, from two notes in storage: the day of the last
 * closing and the count of closings. noteBannerClosed writes what the check reads, so both must
 * keep to the same keys and the same form of day.
 */
import { AppConstants } from '../../common/appConstants'
import { CampaignStatus, type Campaign } from '../../common/campaign'
import { storage } from '../../platform/storage'
import { todayText } from '../notices/dayText'

const dayKey = AppConstants.LAST_SHOWN_DATE_CAMPAIGN_ADVERTISEMENT_KEY
const countKey = AppConstants.CLOSE_COUNT_CAMPAIGN_ADVERTISEMENT_KEY

/** A closed banner stays away for the day, and for good once it was closed often enough, whichever campaign runs. */
export async function checkShowCampaignAdvertismentBanner(campaign: Campaign): Promise<boolean> {
  if (campaign.status !== CampaignStatus.Open || campaign.firstScreenParameters?.id_heading === '') return false
  const limit = campaign.secondScreenParameters?.maxCampaignVisibilityLimit ?? AppConstants.DefaultCampaignVLimit
  try {
    return (await closeCount()) < limit && (await storage.get(dayKey)) !== todayText()
  } catch {
    // Notes that can't be read or parsed don't hold the banner back.
    return true
  }
}

export async function noteBannerClosed(): Promise<void> {
  await storage.set(dayKey, todayText())
  const count = await closeCount()
  // The parsed note may be something other than a number despite the declared type; it is then
  // left as it is.
  if (typeof count === 'number') await storage.set(countKey, JSON.stringify(count + 1))
}

const closeCount = async (): Promise<number> => JSON.parse((await storage.get(countKey)) ?? '0')
