import {
  type BannerPlace,
  campaignIdsOf,
  type PlacedCampaign,
  type SponsorCampaignConfiguration,
  sponsorCampaignConfiguration,
} from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';

export const CONFIGURATIONS = '/sponsorfeatures/sponsorcampaignconfigurations';

const listed = (label: string, format?: 'date' | 'lookup') =>
  ({ ...shown(label), view: { format }, in: ['edit', 'view'] }) as const;

const campaignLines = lineTable<PlacedCampaign, BannerPlace>({
  label: 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGNS',
  name: 'SPONSOR_CAMPAIGN_CONFIGURATIONS.CAMPAIGN',
  editable: false,
  fields: {
    campaign_id: { label: 'SPONSOR_CAMPAIGN_CONFIGURATIONS.CAMPAIGN', in: ['create'] },
    enterprise_short_name: listed('COMMON_PAGE_TITLES.ENTERPRISE'),
    campaign_name: listed('SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_NAME'),
    campaign_type: listed('SPONSOR_CAMPAIGNS.SPONSOR_CAMPAIGN_TYPE', 'lookup'),
    sponsor_name: listed('COMMON_PAGE_TITLES.SPONSOR_SPONSORS'),
    start_date: listed('COMMON_FIELDS.START_DATE', 'date'),
    end_date: listed('COMMON_FIELDS.END_DATE', 'date'),
  },
  phone: ['campaign_name', 'sponsor_name', 'start_date', 'end_date'],
});

const positionLines = lineTable<BannerPlace, SponsorCampaignConfiguration>({
  label: 'SPONSOR_CAMPAIGN_CONFIGURATIONS.POSITIONS',
  name: 'SPONSOR_CAMPAIGN_CONFIGURATIONS.POSITION',
  fields: {
    position: shown('SPONSOR_CAMPAIGN_CONFIGURATIONS.POSITION', ({ values }) =>
      values.position ? `BANNER_POSITIONS.${values.position}` : '',
    ),
    $names: {
      ...shown<BannerPlace>('COMMON_PAGE_TITLES.SPONSOR_CAMPAIGNS', ({ values }) =>
        values.campaigns?.map(({ campaign_name }) => campaign_name).join(', '),
      ),
      in: ['view'],
      // A column only: the dialog has the whole table.
      when: () => false,
    },
    campaigns: campaignLines,
  },
  columns: ['position', '$names'],
  may: (action) => action === 'EDIT' || action === 'VIEW',
  editedInPlace: 'campaigns',
  ids: { VIEW: {} },
});

/** The placements page by page. */
export const campaignConfigurations = kind(sponsorCampaignConfiguration, {
  page: 'SPONSOR_CAMPAIGN_CONFIGURATIONS',
  rightsPage: 'SPONSOR_CAMPAIGNS',
  title: 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGN_CONFIGURATIONS',
  base: CONFIGURATIONS,
  paths: { edit: `${CONFIGURATIONS}/:id/editbypage` },
  fields: {
    'page.page_display_name': shown('CONFIG_OPTIONS.PAGE_NAME'),
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    positions: positionLines,
  },
  actions: { EDIT: { sheet: { when: ({ is_enabled }) => is_enabled } }, VIEW: {} },
  list: {
    title: () => 'COMMON_PAGE_TITLES.SPONSOR_CAMPAIGN_CONFIGURATIONS',
    columns: 'getSponsorCampaignConfigurations',
    links: ['page.page_display_name'],
    lines: ['page.page_display_name', 'enterprise.short_name'],
    create: false,
    tiles: true,
    empty: 'SPONSOR_CAMPAIGN_CONFIGURATIONS.EMPTY',
  },
  edit: {
    body({ record, values }) {
      const ids = campaignIdsOf(values.positions ?? []);
      return { enterprise: record?.enterprise, campaignId: ids.length ? JSON.stringify(ids) : '', jsonGenerate: true };
    },
  },
  view: {},
});
