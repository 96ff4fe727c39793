/*
 * Declares how sponsor banners are listed, created, edited and viewed, on top of the domain's
 * sponsorBanner. The fields that start with $ hold what is no part of the banner itself: totals to
 * show, and the name and period of a first campaign. When a new banner is saved, createCampaign
 * reads those values and stores a campaign that contains the banner, which is why it needs the
 * saved banner's _id. The picture, the device types and the device images hang together, as losing
 * either of the first two empties the third.
 */
import { inject } from '@angular/core';
import { type SponsorBanner, sponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import { sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { faultsIn } from '../../../domain/records/rules.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { deliveryRuleLines } from './delivery-rule-lines.ts';
import { totalFields } from './total-fields.ts';

type Context = FormContext<SponsorBanner>;

/** An untouched stored picture leaves the field's value as it was read; a removed one makes it `null`. */
const lacksImage = ({ values: { banner_media_file_path: image }, record }: Context) =>
  image === null || (!image && !record?.banner_media_file_name);
/**
 * Shared by the three campaign fields below. They exist only in the create form while $hasCampaign
 * is ticked, and being required then applies only to those who asked for a campaign.
 */
const ofCampaign = { in: ['create'], required: true, when: ({ values }: Context) => !!values['$hasCampaign'] } as const;

/** A new banner may bring its first campaign along; prices and priorities are added on the campaign's own page. */
async function createCampaign({ _id, sponsor, enterprise, is_default }: SponsorBanner, { values }: Context) {
  if (!values['$hasCampaign']) return;
  // One period serves both the campaign and its banner line, so the banner runs for the whole
  // campaign. The injection that follows must stay ahead of the first await, because inject()
  // works only in the synchronous part of a call.
  const period = { start_date: values['$start_date'], end_date: values['$end_date'] };
  await inject(Collections)
    .of(sponsorCampaign)
    .create({
      ...period,
      enterprise,
      sponsor,
      campaign_name: values['$campaign_name'],
      banner_details: [{ ...period, banner_id: _id, banner_weight: 1, default: is_default }],
    });
}

export const sponsorBanners = kind(sponsorBanner, {
  title: 'COMMON_PAGE_TITLES.SPONSOR_BANNERS',
  recordTitle: 'COMMON_PAGE_TITLES.SPONSOR_BANNER',
  base: '/sponsorfeatures/sponsorbanners',
  fields: {
    banner_name: { label: 'NEW_VARIABLES.SPONSOR_BANNER_NAME' },
    sponsor: { label: 'SPONSORS.SPONSOR' },
    banner_type: { label: 'NEW_VARIABLES.SPONSOR_BANNER_TYPE', pick: 0 },
    device_types: { label: 'SPONSOR_BANNERS.DEVICE_TYPES', clears: ['device_images'] },
    is_default: { label: 'SPONSOR_BANNERS.SPONSOR_DEFAULT_BANNER', in: ['create', 'view'] },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection<SponsorBanner>('SPONSOR_BANNERS.DISPLAY', {
      banner_media_file_path: {
        label: 'SPONSOR_BANNERS.IMAGE',
        frame: 'free',
        wide: true,
        required: false,
        // This check stands in for a plain required rule, which would refuse an untouched picture.
        // With a stored file name, an undefined value passes and null fails; on a new banner,
        // without a record, undefined fails as well.
        check: (context) =>
          lacksImage(context) ? 'COMMON_VALIDATION_MESSAGES.VALID_PLEASE_SELECT_AN_IMAGE' : undefined,
        // Device images don't outlive the main picture: once that is gone they are emptied. While
        // there is still a picture, undefined leaves the other values as they are.
        changed: (context) => (lacksImage(context) ? { device_images: [] } : undefined),
      },
      'banner_display.banner_alt_text': { label: 'SPONSOR_BANNERS.SPONSOR_ALT_TEXT' },
      'banner_display.banner_status_text': { label: 'SPONSOR_BANNERS.STATUS_TEXT' },
      'banner_display.banner_text_below_image': { label: 'SPONSOR_BANNERS.SPONSOR_TEXT_BELOW_IMAGE' },
      'banner_display.banner_width': { label: 'SPONSOR_BANNERS.SPONSOR_WIDTH' },
      'banner_display.banner_height': { label: 'SPONSOR_BANNERS.SPONSOR_HEIGHT' },
      'banner_destination.destination_url': { label: 'SPONSOR_BANNERS.DESTINATION' },
      'banner_destination.destination_target': {
        label: 'SPONSOR_BANNERS.TARGET',
        pick: 0,
      },
      device_images: {
        label: 'SPONSOR_BANNERS.IMAGE',
        control: () => import('./device-images.component.ts').then((file) => file.DeviceImagesComponent),
        readsItself: true,
        wide: true,
        // Without a chosen device type there is nothing to give an image for, so an empty or
        // missing list hides the field.
        when: ({ values }) => !!values.device_types?.length,
      },
    }),
    delivery_rules: { ...deliveryRuleLines<SponsorBanner>(), in: ['create', 'view'] },
    $hasCampaign: {
      label: 'SPONSOR_BANNERS.WITH_CAMPAIGN',
      control: 'check',
      in: ['create'],
      wide: true,
      // Whoever may not create campaigns isn't offered the tick. The campaign fields depend on it,
      // so they stay hidden too, and createCampaign returns early.
      when: () => inject(RightsService).can('SPONSOR_CAMPAIGNS', 'CREATE'),
    },
    $campaign_name: { ...ofCampaign, label: 'SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_NAME', max: 80 },
    $start_date: { ...ofCampaign, label: 'COMMON_FIELDS.START_DATE', control: 'date' },
    $end_date: {
      ...ofCampaign,
      label: 'COMMON_FIELDS.END_DATE',
      control: 'date',
      // Runs the campaign's own rules on the two dates, so that both forms judge a period alike.
      // The values are renamed because those rules know the dates without the $; only the first
      // fault is shown, and no fault gives undefined.
      check: ({ values: { $start_date: start_date, $end_date: end_date } }) =>
        faultsIn({ rules: sponsorCampaign.rules }, { start_date, end_date }, new Date())[0]?.text,
    },
    ...inSection<SponsorBanner>(
      'SPONSOR_BANNERS.STATISTICS',
      totalFields(({ values }: Context) => [values], ['view']),
    ),
  },
  actions: { EDIT: {}, VIEW: {}, CHECKBOX: { only: 'table' } },
  list: {
    columns: 'getSponsorbannerColumnHeaders',
    links: ['banner_name'],
    lines: ['banner_name', ['sponsor.sponsor_name', 'banner_type']],
  },
  create: {
    // Proposes a period of one day: if today is 1 May, the campaign ends on 2 May. The dates are
    // filled in even if no campaign is wanted, which does no harm as createCampaign looks at the
    // tick first.
    start() {
      const dates = inject(DatesService);
      return { $start_date: dates.today(), $end_date: dates.addDaysToDate(new Date(dates.today()), 1).toISOString() };
    },
    saved: createCampaign,
  },
  edit: {
    title: ({ banner_name }) => banner_name,
    order: ['banner_display.banner_width', 'banner_display.banner_height', 'description'],
    // Both values come from the record as it was read, not from the form, so the request still
    // names the former picture after another has been chosen.
    body: ({ record }) => ({
      enterprise: record?.enterprise,
      original_banner_media_file_name: record?.banner_media_file_name,
    }),
  },
  view: { track: 'CONTRACT_VIEW' },
});
