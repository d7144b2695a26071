/*
 * Tests when a campaign's banner is due and when campaigns are fetched. The tests of the rule work
 * through the mocked storage, where the noted day is changed by hand. The test of the watcher
 * keeps each request's resolver in a list, so that it can count requests and choose when each is
 * answered.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Campaign } from '../../common/campaign'
import { rd } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { apisRequestGet } from '../../net'
import { storage } from '../../platform/storage'
import { ActionCreators, configureStore, type AppAction } from '../../store'
import { checkShowCampaignAdvertismentBanner, noteBannerClosed } from './bannerRule'
import { watchCampaigns } from './watchCampaigns'

vi.mock('../../platform/protectedStore')
vi.mock('../../platform/storage')
vi.mock('../../net', () => ({ apisRequestGet: vi.fn() }))

const open: Campaign = { status: 1, campaignParameters: { campaignPosition: 'HOME_BANNER' } }
/**
 * A timer's callback runs after the promise steps already queued, so by then the watcher has gone
 * as far as it can without a reply.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
/**
 * Moves the note instead of the clock: a day other than today's is enough for the rule to see
 * another day.
 */
const nextDay = () => storage.set('lastShownDateForCampaignAdvertisement', 'Fri Mar 01 2024')

beforeEach(async () => {
  await nextDay()
  await storage.remove('closeCountOfCampaignAdvertisement')
})

// This campaign sets no limit, so the default holds. With 4 closings the banner still shows on the
// fifth day; with 5 it stays away although the noted day is a past one.
test('a closed banner comes back on another day, until it was closed five times', async () => {
  for (let day = 0; day < 5; day++) {
    expect(await checkShowCampaignAdvertismentBanner(open)).toBe(true)
    await noteBannerClosed()
    expect(await checkShowCampaignAdvertismentBanner(open)).toBe(false)
    await nextDay()
  }
  expect(await checkShowCampaignAdvertismentBanner(open)).toBe(false)
})

// Each row replaces fields of the open campaign. A limit of 0 is kept, not replaced by the
// default, and 0 closings aren't fewer than 0.
test.each<[Campaign, boolean]>([
  [{ status: 2 }, false],
  [{ firstScreenParameters: { id_heading: '' } }, false],
  [{ firstScreenParameters: { subHeading: '' } }, true],
  [{ secondScreenParameters: { maxCampaignVisibilityLimit: 0 } }, false],
])('the banner of %o', async (fields, isDue) => {
  expect(await checkShowCampaignAdvertismentBanner({ ...open, ...fields })).toBe(isDue)
})

test('heartbeats and sections ask for nothing, and a slow server gets one request at a time', async () => {
  const replies: ((reply: { data: object }) => void)[] = []
  vi.mocked(apisRequestGet).mockImplementation(() => new Promise((resolve) => replies.push(resolve)))
  const store = configureStore()
  const stop = watchCampaigns(store)
  const requestsAfter = async (...actions: AppAction[]) => {
    for (const action of actions) store.dispatch(action)
    await settled()
    return replies.length
  }
  const isDueAfter = async (campaign: Campaign) => {
    replies.at(-1)!({ data: { statusCode: 200, data: { result: [campaign] } } })
    await settled()
    return store.getState().user.isShowCampaignAdvertisementBanner
  }
  const { login, setNavigation, setRefetchActiveCampaignList: refetch, setRestaurantDetail } = ActionCreators

  expect(await requestsAfter(login('t', 'r', 1, 1, '', [], { restaurant_id: '1201' }, false))).toBe(1)
  // The first request is still unanswered: one of these waits behind it, and the other is dropped
  // because one is waiting already.
  expect(await requestsAfter(refetch(), refetch())).toBe(1)
  // The order matters. Answering the first request lets the waiting one go out, and the second
  // answer goes to that one, since the newest resolver is taken.
  expect([await isDueAfter(open), await isDueAfter({ ...open, status: 2 })]).toEqual([true, false])
  expect(await requestsAfter(setRestaurantDetail(newRecord(rd, { last_active_time: 1 })))).toBe(2)
  // Away from the desk even an explicit refetch is ignored; coming back then makes a single
  // request.
  expect(await requestsAfter(setNavigation('Menu'), refetch())).toBe(2)
  expect(await requestsAfter(setNavigation('Dashboard'))).toBe(3)
  stop()
})
