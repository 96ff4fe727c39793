import { future, past } from '../records/criteria.ts';
import { amount, date, flag, lines, lookup, number, object, reference, text } from '../records/fields.ts';
import { END_NOT_AFTER_START, endsAfter } from '../records/period-rules.ts';
import { core } from '../records/record-core.ts';
import { type Condition, isEmpty, type Rule } from '../records/rules.ts';
import type { LookupRef, StoredRecord, TenantRecord } from '../records/references.ts';
import { type DeliveryRule, deliveryRules, LARGEST_COUNT } from './delivery-rule.ts';
import type { BannerTotals, ShownBanner } from './sponsor-banner.ts';
import { type SponsorRef, sponsorReference } from './sponsor.ts';

/** A banner's time within a campaign. Reads of one campaign add the banner's totals and its last change. */
export interface CampaignBanner extends BannerTotals, Partial<Pick<StoredRecord, 'updated_by' | 'updatedAt'>> {
  _id?: number;
  /** The banner's id; reads of one campaign give the banner itself. */
  banner_id: number | ShownBanner;
  banner_name: string;
  sponsor_id?: number;
  start_date: string;
  end_date: string;
  banner_weight?: number;
  is_enabled: boolean;
  /** The campaign's primary banner. */
  default?: boolean;
  delivery_rules?: DeliveryRule[];
}

export const bannerIdOf = ({ banner_id }: Pick<CampaignBanner, 'banner_id'>): number =>
  typeof banner_id === 'object' ? banner_id._id : banner_id;

/** What a sponsor books: a number of each, or as many as there are. */
export const BOOKED = ['impressions', 'clicks', 'conversions'] as const;
export type Booked = (typeof BOOKED)[number];

/** A sponsor's banners for a period. */
export interface SponsorCampaign extends TenantRecord {
  campaign_name: string;
  campaign_type?: LookupRef;
  sponsor: SponsorRef;
  start_date: string;
  end_date: string;
  pricing_details?: { rate?: number; currency?: LookupRef; pricing_model?: LookupRef } & Partial<
    Record<Booked, number> & Record<`unlimited_${Booked}`, boolean>
  >;
  campaign_priority?: {
    campaign_weight?: number;
    priority_level?: LookupRef;
    priority_level_limit?: { limit_type?: LookupRef; limit_number?: number };
  };
  banner_details: CampaignBanner[];
  is_enabled: boolean;
  /** In replies only. */
  campaign_id?: number;
  campaign_display_name?: string;
  sponsor_campaign_configured?: boolean;
}

const onePrimary: Rule<SponsorCampaign> = ({ banner_details = [] }) =>
  banner_details.filter((one) => one.default).length > 1
    ? { text: 'SPONSOR_CAMPAIGNS.ONE_PRIMARY', field: 'banner_details' }
    : undefined;

const dayOf = (date: string | undefined) => date?.slice(0, 10) ?? '';

/** Asked of new banners and new dates only, so that a campaign can be shortened. */
const bannersWithin: Rule<SponsorCampaign> = ({ start_date, end_date, banner_details = [] }, { before }) => {
  for (const [place, banner] of banner_details.entries()) {
    const old = before?.banner_details?.find(({ _id }) => _id === banner._id);
    const wrong = (['start_date', 'end_date'] as const).find((name) => {
      const day = dayOf(banner[name]);
      const isOutside = day < dayOf(start_date) || (!!end_date && day > dayOf(end_date));
      return day && day !== dayOf(old?.[name]) && isOutside;
    });
    if (wrong) return { text: 'SPONSOR_CAMPAIGNS.BANNER_WITHIN', field: `banner_details.${place}.${wrong}` };
  }
  return undefined;
};

const count = (required: boolean | Condition<SponsorCampaign> = false) =>
  number({ min: 0, max: LARGEST_COUNT, required });
export const isUnlimited = ({ pricing_details }: Partial<SponsorCampaign>, name: Booked): boolean =>
  pricing_details?.[`unlimited_${name}`] !== false;

/** One that came along with a banner has no price until one is agreed. */
const hasPrice = ({ pricing_details: price }: Partial<SponsorCampaign>) =>
  !isEmpty(price?.rate) || !!price?.currency || !!price?.pricing_model;

export const sponsorCampaign = core<SponsorCampaign>({
  path: 'sponsorcampaigns',
  display: 'campaign_name',
  search: ['campaign_name', 'sponsor.sponsor_name'],
  page: 'SPONSOR_CAMPAIGNS',
  fields: {
    campaign_name: text({ required: true, max: 80 }),
    campaign_type: lookup('CAMPAIGN_TYPES'),
    sponsor: sponsorReference,
    start_date: date({ required: true }),
    end_date: date({ required: true }),
    pricing_details: object(),
    'pricing_details.rate': amount({ required: hasPrice }),
    'pricing_details.currency': lookup('CURRENCIES', { required: hasPrice }),
    'pricing_details.pricing_model': lookup('SPONSOR_PRICING_MODELS'),
    ...Object.fromEntries(
      BOOKED.flatMap((name) => [
        [`pricing_details.${name}`, count((campaign) => !isUnlimited(campaign, name))],
        [`pricing_details.unlimited_${name}`, flag(true)],
      ]),
    ),
    campaign_priority: object(),
    'campaign_priority.campaign_weight': count(),
    'campaign_priority.priority_level': lookup('BANNER_PRIORITY_LEVELS'),
    'campaign_priority.priority_level_limit': object(),
    'campaign_priority.priority_level_limit.limit_type': lookup('SPONSOR_PRIORITY_LIMITS'),
    'campaign_priority.priority_level_limit.limit_number': count(),
    banner_details: lines<CampaignBanner>({
      max: 100,
      unique: ['banner_id'],
      primary: ['default'],
      rules: [endsAfter('start_date', 'end_date', { or: 'sameDay', text: END_NOT_AFTER_START })],
      fields: {
        banner_id: reference('sponsorbanners', {
          flat: true,
          required: true,
          copy: { banner_name: 'banner_name', sponsor_id: 'sponsor._id' },
          within: { 'sponsor._id': 'sponsor._id' },
          strict: false,
        }),
        start_date: date({ required: true }),
        end_date: date({ required: true }),
        banner_weight: count(true),
        is_enabled: flag(true),
        default: flag(false),
        delivery_rules: deliveryRules,
      },
    }),
    is_enabled: flag(true),
    campaign_id: number({ owned: true }),
    campaign_display_name: text({ owned: true }),
    sponsor_campaign_configured: flag(false, { owned: true }),
  },
  rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' }), onePrimary, bannersWithin],
  indexed: ['start_date', 'end_date', 'sponsor._id'],
  tabs: {
    ACTIVE: { start_date: { not: future }, end_date: { not: past } },
    FUTURE: { start_date: future },
    CLOSED: { end_date: past },
  },
});
