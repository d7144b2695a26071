/** An offer to the restaurant, as the server sends it. A field that begins with `id_` is for Indonesia. */
export interface Campaign {
  /** 1 is open; 2 says that the restaurant's interest is noted. */
  status?: number
  campaignParameters?: { campaignId?: unknown; campaignPosition?: string }
  /** The banner; in its two lines, what stands between "$" signs is bold. */
  firstScreenParameters?: Twins<'leftLogo' | 'heading' | 'subHeading' | 'advButtonText'> & {
    bandBackgroundColor?: string
    advButtonVisibility?: boolean
    crossButtonVisibility?: boolean
  }
  /** The popup. */
  secondScreenParameters?: Twins<'mainAdvertisementImage' | 'feedbackCallToActionText'> & {
    isFeedbackCallToActionTextActionable?: boolean
    /** How often the banner may be closed before it stays away. */
    maxCampaignVisibilityLimit?: number
  }
}

export const CampaignStatus = { Open: 1, Interested: 2 } as const

export type Twins<Name extends string> = { [Field in Name | `id_${Name}`]?: string }

export const campaignAt = (position: string, campaigns: readonly Campaign[]): Campaign | undefined =>
  campaigns.find(({ campaignParameters }) => campaignParameters?.campaignPosition === position)
