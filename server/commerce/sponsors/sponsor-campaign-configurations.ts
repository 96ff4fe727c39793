import {
  allPositions,
  type BannerPlace,
  campaignIdsOf,
  POSITIONS,
  sponsorCampaignConfiguration,
  type SponsorCampaignConfiguration,
  withPlacesOf,
} from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { collection } from '../../engine/records/collection.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';

/** Placing one campaign adds pages to the configured ones and changes others, so either right does both. */
const mayPlace = async ({ work: { caller, server }, enterpriseId }: WriteRequest<SponsorCampaignConfiguration>) =>
  (await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'EDIT', enterpriseId)) ||
  (await server.rights.can(caller, 'SPONSOR_CAMPAIGNS', 'CREATE', enterpriseId));

/**
 * Saving one campaign's places sends each page as it was read, which may be long ago: only where that campaign runs is
 * taken. A first place switches the page on.
 */
function placing(id: number, { positions, is_enabled }: Record<string, unknown>, before: SponsorCampaignConfiguration) {
  const sent = (Array.isArray(positions) ? positions : []).filter(isObject) as unknown as BannerPlace[];
  const places = withPlacesOf(id, before.positions, sent);
  const isNew = !campaignIdsOf(before.positions).includes(id) && campaignIdsOf(places).includes(id);
  return {
    positions: [...places, ...sent.filter(({ position }) => !POSITIONS.includes(position))],
    is_enabled: before.is_enabled || (isNew && is_enabled),
  };
}

export default collection(sponsorCampaignConfiguration, {
  access: { create: mayPlace, change: mayPlace, fields: ['page', 'positions', 'is_enabled'] },
  sort: 'page.page_display_name$1',
  filters: {
    'enterprises.enterprise.enterprise_id': ({ value: id }) => ({ path: 'enterprise.enterprise_id', is: id }),
  },
  adapt({ body: { campaignId, ...body }, before }) {
    // Saving a page by itself names all of its campaigns, as a text in brackets.
    const id = Number(campaignId);
    return before && id > 0 ? placing(id, body, before) : body;
  },
  beforeWrite({ draft, before }) {
    if (before && !('positions' in draft)) return;
    draft.positions = allPositions(draft.positions || []).map((place) => ({
      ...place,
      campaigns: place.campaigns || [],
    }));
  },
  present({ records: configurations }) {
    for (const one of configurations) one.enterpriseObj = { enterprise: one.enterprise };
  },
});
