import { beforeEach, expect, test, vi } from 'vitest'
import type { Campaign } from '../../common/campaign'
import { rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { apisRequestGet } from '../../net'
import { storage } from '../../platform/storage'
import { ActionCreators, configureStore } from '../../store'
import { checkShowCampaignAdvertismentBanner, noteBannerClosed } from './bannerRule'
import { watchCampaigns } from './watchCampaigns'

vi.mock('../../platform/protectedStore')
vi.mock('../../platform/storage')
vi.mock('../../net', () => ({ apisRequestGet: vi.fn() }))

const open: Campaign = { status: 1, campaignParameters: { campaignPosition: 'HOME_BANNER' } }
const settled = () => new Promise((resolve) => setTimeout(resolve))
const nextDay = () => storage.set('lastShownDateForCampaignAdvertisement', 'Fri Mar 01 2024')

beforeEach(async () => {
  await nextDay()
  await storage.remove('closeCountOfCampaignAdvertisement')
})

test('a closed banner comes back on another day, until it was closed five times', async () => {
  for (let day = 0; day < 5; day++) {
    expect(await checkShowCampaignAdvertismentBanner(open)).toBe(true)
    await noteBannerClosed()
    expect(await checkShowCampaignAdvertismentBanner(open)).toBe(false)
    await nextDay()
  }
  expect(await checkShowCampaignAdvertismentBanner(open)).toBe(false)
})

test.each<[Campaign, boolean]>([
  [{ status: 2 }, false],
  [{ firstScreenParameters: { id_heading: '' } }, false],
  [{ firstScreenParameters: { subHeading: '' } }, true],
  [{ secondScreenParameters: { maxCampaignVisibilityLimit: 0 } }, false],
])('the banner of %o', async (fields, isDue) => {
  expect(await checkShowCampaignAdvertismentBanner({ ...open, ...fields })).toBe(isDue)
})

test('heartbeats and sections ask for nothing, and a late reply undoes no newer one', async () => {
  const replies: ((campaign: Campaign) => void)[] = []
  vi.mocked(apisRequestGet).mockImplementation(
    () => new Promise((resolve) => replies.push((one) => resolve({ data: { statusCode: 200, data: { result: [one] } } as object }))),
  )
  const store = configureStore()
  const stop = watchCampaigns(store)
  store.dispatch(ActionCreators.login('t', 'r', 1, 1, '', [], { restaurant_id: '1201' }, false))
  store.dispatch(ActionCreators.setRestaurantDetail(newRecord(rd, { last_active_time: 1 })))
  store.dispatch(ActionCreators.setNavigation('Menu'))
  store.dispatch(ActionCreators.setRefetchActiveCampaignList())
  expect(replies).toHaveLength(1)

  store.dispatch(ActionCreators.setNavigation('Dashboard'))
  replies[1]({ ...open, status: 2 })
  replies[0](open)
  await settled()
  expect(store.getState().user).toMatchObject({ activeCampaign: { status: 2 }, isShowCampaignAdvertisementBanner: false })
  stop()
})
