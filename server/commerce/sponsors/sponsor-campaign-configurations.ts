import {
  allPositions,
  POSITIONS,
  sponsorCampaignConfiguration,
  type SponsorCampaignConfiguration,
} from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';

/** Placing one campaign adds pages to the configured ones and changes others, so either right does both. */
const mayPlace = async ({ work: { caller, server }, enterpriseId }: WriteRequest<SponsorCampaignConfiguration>) =>
  (await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'EDIT', enterpriseId)) ||
  (await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'CREATE', enterpriseId));

export default collection(sponsorCampaignConfiguration, {
  access: { create: mayPlace, change: mayPlace, fields: ['page', 'positions', 'is_enabled'] },
  sort: 'page.page_display_name$1',
  filters: {
    'enterprises.enterprise.enterprise_id': ({ value: id }) => ({ path: 'enterprise.enterprise_id', is: id }),
  },
  // These only describe the request: every write publishes.
  adapt: ({ body: { campaignId: _, jsonGenerate: __, action: ___, ...body } }) => body,
  beforeWrite({ draft, before }) {
    if (before) delete draft.page;
    if (before && !('positions' in draft)) return;
    const places = draft.positions || [];
    if (places.some(({ position }) => !POSITIONS.includes(position))) throw badRequest('Not a position');
    draft.positions = allPositions(places).map((place) => ({ ...place, campaigns: place.campaigns || [] }));
  },
  present({ records: configurations }) {
    for (const one of configurations) one.enterpriseObj = { enterprise: one.enterprise };
  },
});
