import { completedRule } from '../../../domain/commerce/delivery-rule.ts';
import { BANNER_TOTALS, sponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import { POSITIONS } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { deviceTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { chosenOn } from './choices.ts';

export default collection(sponsorBanner, {
  access: { pick: 'admins' },
  visible: chosenOn('SPONSOR_BANNERS', 'SPONSOR_CAMPAIGNS'),
  defaults: () => ({ banner_weight: 1, count_impressions_total: 0, count_clicks_total: 0, count_conversions_total: 0 }),
  sort: 'banner_name$1',
  pick: { fields: ['banner_name', 'sponsor', 'banner_weight', 'updated_by', 'updatedAt', ...BANNER_TOTALS] },
  beforeWrite({ draft }) {
    for (const { device_type, position } of draft.device_images || [])
      if (!Object.hasOwn(deviceTypesEnum, device_type) || !POSITIONS.includes(position))
        throw notValid('device_images');
    draft.delivery_rules &&= draft.delivery_rules.map(completedRule);
  },
  present({ records: banners }) {
    for (const banner of banners) Object.assign(banner, { enterprise_short_name: banner.enterprise.short_name });
  },
});
