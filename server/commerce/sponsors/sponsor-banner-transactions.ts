import { configOption } from '../../../domain/admin/config/config-option.ts';
import { runningBanners } from '../../../domain/commerce/banner-choice.ts';
import { BANNER_LOG_PATH, bannerLogging } from '../../../domain/commerce/banner-logging.ts';
import { sponsorBannerTransaction } from '../../../domain/commerce/sponsor-banner-transaction.ts';
import { sponsorBanner } from '../../../domain/commerce/sponsor-banner.ts';
import { bannerIdOf, sponsorCampaign } from '../../../domain/commerce/sponsor-campaign.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { badRequest, notValid } from '../../engine/http/refusal.ts';
import { route, type RouteRequest } from '../../engine/http/route.ts';
import { oncePer } from '../../engine/once-per.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Server } from '../../engine/server.ts';
import { networkOf } from '../../engine/session/network.ts';
import type { Work } from '../../engine/work.ts';

const TOTALS = { Impressions: 'count_impressions_total', Clicks: 'count_clicks_total' } as const;
/** Anybody may report, so what one network can add to the log is limited. */
const MOST_A_MINUTE = 120;
const reportsOf = oncePer((_server: Server) => ({ minute: 0, byNetwork: new Map<string, number>() }));

function isFlood(ip: string, { now, server }: Work): boolean {
  const reports = reportsOf(server);
  const minute = Math.floor(now.getTime() / 60_000);
  if (minute !== reports.minute) Object.assign(reports, { minute, byNetwork: new Map() });
  const network = networkOf(ip);
  const count = (reports.byNetwork.get(network) ?? 0) + 1;
  reports.byNetwork.set(network, count);
  return count > MOST_A_MINUTE;
}

function idIn(holder: object, path: string): number {
  const id = Number(valueAt(holder, path));
  if (!Number.isSafeInteger(id)) throw notValid(path);
  return id;
}

async function loggingOf({ records }: Work, enterpriseId: number, { ip, agent = '' }: RouteRequest) {
  const option = await records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: configOptionNamesEnum.SPONSOR_SETTINGS },
    ],
  });
  return bannerLogging((option?.configoption_json ?? {}) as Record<string, unknown>, { ip, agent });
}

/** Takes only ids and the action from the body. An impression counts for each banner that the slides have shown. */
async function logTransaction(work: Work, request: RouteRequest): Promise<{ logged: boolean }> {
  const { records, caller } = work;
  const { body } = request;
  const action = valueAt(body, 'action.action_type.lookup_name');
  if (action !== 'Impressions' && action !== 'Clicks') throw badRequest('Not an action');
  const campaign = await records.get(sponsorCampaign, idIn(body, 'campaign.campaign_id'));
  if (!campaign?.is_enabled) throw badRequest('Not a campaign');
  const slots = (campaign.banner_details || []).filter(({ is_enabled }) => is_enabled);
  const named = slots.find((slot) => bannerIdOf(slot) === valueAt(body, 'banner.banner_id'));
  if (action === 'Clicks' && !named) throw badRequest('Not a banner of the campaign');
  const logging = await loggingOf(work, campaign.enterprise.enterprise_id, request);
  if (!logging[action] || isFlood(request.ip, work)) return { logged: false };

  const { user_profile_id, f_name, l_name } = caller.person;
  await records.insert(sponsorBannerTransaction, {
    enterprise: campaign.enterprise,
    campaign: { campaign_id: campaign._id, campaign_name: campaign.campaign_name },
    banner: named ? { banner_id: bannerIdOf(named), banner_name: named.banner_name } : {},
    page: {},
    user_profile: caller.role ? { user_profile_id, f_name, l_name } : {},
    action: { action_type: await lookupRef(work, 'SPONSOR_PRIORITY_LIMITS', action) },
  });
  const total = TOTALS[action];
  // Locked in the order of their ids, so that two reports can't wait for each other.
  const seen = action === 'Clicks' ? [named!] : runningBanners(campaign, dayIn(work.now, caller.utcOffset));
  for (const id of seen.map(bannerIdOf).sort((a, b) => a - b)) {
    const banner = await records.hold(sponsorBanner, id);
    if (banner?.is_enabled) await records.updateQuietly(sponsorBanner, id, { [total]: (banner[total] ?? 0) + 1 });
  }
  return { logged: true };
}

/** The log of banners seen and tapped. The slides also run before the sign-in, so visitors report too. */
export default [
  collection(sponsorBannerTransaction, { access: { write: 'nobody' } }),
  route('GET', BANNER_LOG_PATH, {
    anonymous: true,
    handle: (work, request) => loggingOf(work, idIn(request.query, 'enterprise_id'), request),
  }),
  route('POST', BANNER_LOG_PATH, { anonymous: true, handle: logTransaction }),
];
