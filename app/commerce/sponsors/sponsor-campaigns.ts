/*
 * Declares how sponsor campaigns are listed, created, edited and viewed, and where the button for
 * their configuration leads. Much of the form is driven by changes: a hook gets the current values
 * and returns those to overwrite, or undefined to leave all as it is. That is how the sponsor, the
 * campaign type, the end date and the pricing model adjust the banners, priorities and booked
 * amounts. For each booked name there is an amount and an unlimited flag, which must agree: an
 * unlimited amount is null and locked.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import {
  bannerIdOf,
  BOOKED,
  type Booked,
  isUnlimited,
  type SponsorCampaign,
  sponsorCampaign,
} from '../../../domain/commerce/sponsor-campaign.ts';
import { figureText } from '../../core/amounts.ts';
import { isBlank } from '../../framework/controls/field-control.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { currencies } from '../../framework/field-groups/currency-options.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { campaignBannerLines } from './campaign-banner-lines.ts';
import { CONFIGURATIONS } from './campaign-configurations.ts';
import { totalFields } from './total-fields.ts';

type Context = FormContext<SponsorCampaign>;

const BOOKED_LABELS = {
  impressions: 'SPONSOR_IMPRESSION',
  clicks: 'SPONSOR_CLICKS',
  conversions: 'SPONSOR_CONVERSIONS',
};
/**
 * Start values that leave every booked amount open, keyed by dotted field paths. For clicks this
 * gives 'pricing_details.clicks' as null and 'pricing_details.unlimited_clicks' as true; setting
 * one without the other would break the pair.
 */
const ALL_UNLIMITED = Object.fromEntries(
  BOOKED.flatMap((name) => [
    [`pricing_details.${name}`, null],
    [`pricing_details.unlimited_${name}`, true],
  ]),
);

/**
 * The amount's half of the pair. It can't be typed in while its unlimited flag holds, and the view
 * shows a text instead of the bare value.
 */
const bookedFields = (name: Booked): KindLayout<SponsorCampaign> => ({
  [`pricing_details.${name}`]: {
    label: `SPONSOR_CAMPAIGNS.${BOOKED_LABELS[name]}`,
    locked: ({ values }: Context) => isUnlimited(values as SponsorCampaign, name),
    view: {
      text: ({ values }: Context) => {
        const booked = values.pricing_details?.[name];
        // This comes before the blank test because an unlimited amount is itself null; the other
        // way round it would be shown as missing.
        if (isUnlimited(values as SponsorCampaign, name)) return 'SPONSOR_CAMPAIGNS.UNLIMITED';
        return isBlank(booked) ? undefined : figureText(Number(booked));
      },
    },
  },
});
/**
 * The flag's half of the pair. A change of it clears the amount, so no old number stays behind an
 * unlimited booking. The view leaves the flag out, since the amount's text already says it.
 */
const unlimitedField = (name: Booked): KindLayout<SponsorCampaign> => ({
  [`pricing_details.unlimited_${name}`]: {
    label: `SPONSOR_CAMPAIGNS.UNLIMITED_${name.toUpperCase()}`,
    in: ['create', 'edit'] as const,
    clears: [`pricing_details.${name}`] as const,
  },
});

/** Another type of campaign starts its priority anew. */
async function firstLimitType(context: Context) {
  const [first] = await enterpriseLookups('SPONSOR_PRIORITY_LIMITS')(context);
  // Only the id and name of the first lookup are kept as the field's value. If the enterprise has
  // no limit types, limit is undefined and the former choice is still replaced.
  const limit = first && { lookup_id: first.lookup_id, lookup_name: first.lookup_name };
  return { 'campaign_priority.priority_level_limit.limit_type': limit };
}

/**
 * A form without banners yet counts as having an empty list, so callers can map and count without
 * a test.
 */
const bannersOf = ({ values }: Context) => values.banner_details ?? [];

/** Banners that ran until the campaign's end still do when that moves, so that a prolonged campaign goes on showing them. */
function bannersToTheEnd({ values: { end_date, banner_details }, record }: Context) {
  // Compares with the saved record, not with the form, so a second change of the date still finds
  // the same banners. Say the saved campaign and banner A end on 30 June and banner B on 15 June:
  // moving the end to 31 July and then to 31 August takes A along both times, while B stays at 15
  // June.
  const lasting = record?.banner_details.filter((one) => one.end_date === record.end_date).map(({ _id }) => _id);
  // Nothing moves while the date is empty, in a new campaign without a record, or if no banner
  // ended together with the campaign.
  if (!end_date || !lasting?.length) return undefined;
  return {
    banner_details: (banner_details ?? []).map((one) => (lasting.includes(one._id) ? { ...one, end_date } : one)),
  };
}

export const sponsorCampaigns = kind(sponsorCampaign, {
  title: 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGNS',
  base: '/sponsorfeatures/sponsorcampaigns',
  fields: {
    campaign_name: { label: 'SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_NAME' },
    sponsor: {
      label: 'COMMON_PAGE_TITLES.SPONSOR_SPONSORS',
      // Emptying the field to search keeps the banners; choosing another sponsor drops them.
      changed: ({ values: { sponsor, banner_details } }) =>
        sponsor
          ? { banner_details: (banner_details ?? []).filter((one) => one.sponsor_id === sponsor._id) }
          : undefined,
    },
    campaign_type: {
      label: 'SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_TYPE',
      pick: 0,
      clears: ['campaign_priority.campaign_weight'],
      changed: firstLimitType,
    },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE', changed: bannersToTheEnd },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    ...inSection<SponsorCampaign>('SPONSOR_CAMPAIGNS.PRICING', {
      'pricing_details.pricing_model': {
        label: 'SPONSOR_CAMPAIGNS.SPONSOR_PRICING_MODEL',
        pick: 0,
        // Choosing a pricing model discards the booked amounts and makes them unlimited again. An
        // emptied field leaves them alone, so clearing it to search loses nothing.
        changed: ({ values }) => (values.pricing_details?.pricing_model ? ALL_UNLIMITED : undefined),
      },
      'pricing_details.rate': { label: 'SPONSOR_CAMPAIGNS.SPONSOR_RATE' },
      'pricing_details.currency': {
        label: 'COMMON_FIELDS.CURRENCY',
        control: 'search',
        options: currencies,
      },
    }),
    ...inSection<SponsorCampaign>(
      'SPONSOR_CAMPAIGNS.BOOKED',
      Object.assign({}, ...BOOKED.map(unlimitedField), ...BOOKED.map(bookedFields)),
    ),
    ...inSection<SponsorCampaign>('SPONSOR_CAMPAIGNS.PRIORITY', {
      'campaign_priority.campaign_weight': { label: 'SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_WEIGHT' },
      'campaign_priority.priority_level': { label: 'SPONSOR_CAMPAIGNS.SPONSOR_PRIORITY_LEVEL' },
      'campaign_priority.priority_level_limit.limit_type': {
        label: 'SPONSOR_CAMPAIGNS.SPONSOR_PRIORITY_LEVEL_LIMIT',
        pick: 0,
      },
      'campaign_priority.priority_level_limit.limit_number': { label: 'SPONSOR_CAMPAIGNS.SPONSOR_LIMIT_NUMBER' },
    }),
    banner_details: campaignBannerLines,
    ...inSection<SponsorCampaign>('SPONSOR_BANNERS.STATISTICS', {
      $active: shown<SponsorCampaign>('SPONSOR_CAMPAIGNS.ACTIVE_BANNERS', (context) => {
        // Enabled banners out of all of them: two enabled ones among three give '2 / 3', and no
        // banners give '0 / 0'.
        const banners = bannersOf(context);
        return `${banners.filter(({ is_enabled }) => is_enabled).length} / ${banners.length}`;
      }),
      ...totalFields(bannersOf),
    }),
  },
  actions: {
    EDIT: { sheet: { when: ({ is_enabled }) => is_enabled } },
    VIEW: {},
    CHECKBOX: { only: 'table' },
    SPONSOR_CAMPAIGN_CONFIG: {
      right: true,
      sheet: false,
      view: true,
      // Picks the page by what is there and what the user may do. An unplaced campaign goes to the
      // create page with CREATE, else to the edit page with EDIT, and in the remaining cases to
      // the view. A placed campaign goes to the view whatever the rights.
      go({ _id, campaign_display_name: campaignName, sponsor_campaign_configured: isPlaced }, { can }) {
        const router = inject(Router);
        if (!isPlaced && can('CREATE'))
          return router.createUrlTree([CONFIGURATIONS, 'create'], { queryParams: { campaignId: _id, campaignName } });
        // The view has only the pages that are configured already, which may be none.
        const page = !isPlaced && can('EDIT') ? 'edit' : 'viewbycampaign';
        // The id is part of the path here, as the edit and viewbycampaign routes expect, whereas
        // the create route has no place for it and gets it as campaignId in the query.
        return router.createUrlTree([CONFIGURATIONS, _id, page], { queryParams: { campaignName } });
      },
    },
  },
  list: {
    columns: 'getSponsorCampaigns',
    links: ['campaign_name'],
    lines: ['campaign_name', ['sponsor.sponsor_name', 'campaign_type'], ['start_date', 'end_date']],
    track: 'SPONSOR_CAMPAIGNS_LIST',
    tabs: [
      { label: 'COMMON_BLOCK_TITLES.ON_GOING', name: 'ACTIVE' },
      { label: 'COMMON_BLOCK_TITLES.FUTURE', name: 'FUTURE' },
      { label: 'COMMON_FIELDS.CLOSED', name: 'CLOSED' },
    ],
    header: {
      SPONSOR_CAMPAIGN_CONFIGURATIONS: {
        label: 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGN_CONFIGURATIONS',
        icon: 'list-ul',
        right: 'CREATE',
        go: () => CONFIGURATIONS,
      },
    },
  },
  create: {
    // A new campaign starts and ends today with every booked amount unlimited, so flags and
    // amounts agree before anything is typed.
    start() {
      const today = inject(DatesService).today();
      return { start_date: today, end_date: today, ...ALL_UNLIMITED };
    },
  },
  edit: {
    title: ({ campaign_name }) => campaign_name,
    // Each banner line gets the banner_id that bannerIdOf finds for it, on a copy that leaves the
    // line itself unchanged. A campaign read without pricing details starts as unlimited; one that
    // has them keeps its own, since spreading false adds nothing.
    start: (context) => ({
      banner_details: bannersOf(context).map((one) => ({ ...one, banner_id: bannerIdOf(one) })),
      ...(!context.values.pricing_details && ALL_UNLIMITED),
    }),
  },
  view: {},
});
