import { listedName } from '../../../domain/records/person.ts';
import { inject } from '@angular/core';
import { BANNER_TOTALS, type SponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import type { CampaignBanner, SponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { deliveryRuleLines } from './delivery-rule-lines.ts';
import { totalFields } from './total-fields.ts';

type Context = FormContext<CampaignBanner>;

/** The pick list carries the banner's weight and its statistics. */
function ofChosenBanner({ chosen }: Context) {
  const banner = chosen<SponsorBanner>('banner_id');
  const taken = ['banner_weight', 'updated_by', 'updatedAt', ...BANNER_TOTALS] as const;
  return { ...Object.fromEntries(taken.map((name) => [name, banner?.[name]])), default: false };
}

export const campaignBannerLines = lineTable<CampaignBanner, SponsorCampaign>({
  label: 'COMMON_PAGE_TITLES.SPONSOR_BANNERS',
  name: 'SPONSOR_CAMPAIGNS.BANNER',
  fields: {
    banner_id: { label: 'SPONSOR_CAMPAIGNS.BANNER', in: ['create'], changed: ofChosenBanner },
    banner_name: { ...shown('SPONSOR_CAMPAIGNS.BANNER'), in: ['edit', 'view'] },
    banner_weight: { label: 'SPONSOR_BANNERS.SPONSOR_WEIGHT' },
    start_date: { label: 'COMMON_FIELDS.START_DATE' },
    end_date: { label: 'COMMON_FIELDS.END_DATE' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    default: { label: 'COMMON_FIELDS.PRIMARY' },
    delivery_rules: deliveryRuleLines<CampaignBanner>(),
    ...(inSection<CampaignBanner>('SPONSOR_BANNERS.STATISTICS', {
      ...totalFields(({ values }: Context) => [values]),
      $updatedBy: shown<CampaignBanner>('SPONSOR_CAMPAIGNS.UPDATED_BY', ({ values: { updated_by: person } }) =>
        listedName(person),
      ),
      updatedAt: { ...shown('SPONSOR_CAMPAIGNS.UPDATED_AT'), view: { format: 'datetime' } },
    }) as object),
  },
  columns: ['banner_name', 'start_date', 'end_date', 'banner_weight', 'is_enabled', 'default'],
  start({ values }) {
    const [first, today] = [values.start_date ?? '', inject(DatesService).today()];
    const day = first > today ? first : today;
    return { start_date: day, end_date: day };
  },
  order: ['banner_id', 'banner_weight'],
  primary: 'COMMON_CONFIRM_MESSAGES.CONFIRM_ENABLE_ADDRESS_PRIMARY',
  editedInPlace: 'delivery_rules',
  ids: { VIEW: {} },
});
