/*
 * Supplies two sample campaigns: one with nothing but its id and position, and one that also fills
 * both screens in English and Indonesian.
 */
import type { Campaign } from '../../src/common/campaign'
import { Config } from '../../src/common/config'

export const insightsCampaign: Campaign = { campaignParameters: { campaignId: 'insights', campaignPosition: 'AI_TAB' } }

/**
 * A function, so the image addresses take `Config.cloudFront` as it is at the call, not at import.
 * Each language marks its own phrase with a pair of dollar signs, so a changed text needs its pair
 * again.
 */
export const tableQrCampaign = (): Campaign => ({
  campaignParameters: { campaignId: 'table-qr', campaignPosition: 'HOME_BANNER' },
  firstScreenParameters: {
    bandBackgroundColor: '#FFF1CC',
    leftLogo: `${Config.cloudFront}campaigns/table_qr.png`,
    id_leftLogo: '',
    heading: 'Free $QR stands$ for your tables',
    id_heading: '$Stand QR$ gratis untuk meja Anda',
    subHeading: 'Guests order sooner, $this month only$',
    id_subHeading: 'Tamu pesan lebih cepat, $hanya bulan ini$',
    advButtonVisibility: true,
    advButtonText: 'Know More',
    id_advButtonText: 'Selengkapnya',
    crossButtonVisibility: true,
  },
  secondScreenParameters: {
    mainAdvertisementImage: `${Config.cloudFront}campaigns/qr_stands.png`,
    id_mainAdvertisementImage: `${Config.cloudFront}campaigns/stand_qr.png`,
    feedbackCallToActionText: 'I am Interested',
    id_feedbackCallToActionText: 'Saya Tertarik',
    isFeedbackCallToActionTextActionable: true,
  },
})
