/*
 * Lists the running campaigns for a restaurant and records its interest in one. Both routes use
 * `running` and `idOf`, so a campaign can be accepted only while it would also be listed. Interest
 * is stored by campaign id alone; the rest of a campaign comes from the sample on each request.
 */
import { CampaignStatus, type Campaign } from '../../src/common/campaign'
import { conditions } from '../conditions'
import { done, refused, type Route } from '../router'
import { insightsCampaign, tableQrCampaign } from '../sample/campaigns'

export const campaignTables = `
  create table if not exists campaign_interests (
    restaurant_id text not null,
    campaign_id text not null,
    primary key (restaurant_id, campaign_id)
  );`

/** What is offered to restaurants, and which of them have said that they want it. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: 'api/campaigns/active-campaign',
    async handle({ account, pool }) {
      const { rows } = await pool.query('select campaign_id from campaign_interests where restaurant_id = $1', [
        account.restaurant_id,
      ])
      const isWanted = (campaign: Campaign) => rows.some(({ campaign_id }) => campaign_id === idOf(campaign))
      const result = running().map((campaign) => ({
        ...campaign,
        status: isWanted(campaign) ? CampaignStatus.Interested : CampaignStatus.Open,
      }))
      return done({ data: { result } })
    },
  },
  {
    method: 'POST',
    path: 'api/campaign-interest',
    async handle({ account, body: { campaignId }, pool }) {
      // Checked before writing, so that the table takes no id but that of a running campaign.
      if (!running().some((campaign) => idOf(campaign) === campaignId)) return refused('This campaign is over')
      const values = [account.restaurant_id, campaignId]
      // A second tap on the same campaign meets the primary key and changes nothing, yet is
      // answered as done.
      await pool.query('insert into campaign_interests values ($1, $2) on conflict do nothing', values)
      return done()
    },
  },
]

/**
 * A function and not a constant, so that each request sees the current `conditions.banner`.
 */
const running = () => (conditions.banner === 'running' ? [insightsCampaign, tableQrCampaign()] : [insightsCampaign])

const idOf = ({ campaignParameters }: Campaign) => campaignParameters?.campaignId
