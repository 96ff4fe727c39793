import { flag, number, text } from '../records/fields.ts';
import type { SettingsCore } from '../records/record-core.ts';

export type BannerAction = 'Impressions' | 'Clicks';

/** What is logged of one viewer. */
export interface BannerLogging {
  readonly Impressions: boolean;
  readonly Clicks: boolean;
  /** Milliseconds between an event and its record. */
  readonly defaultAdImpressionWindow: number;
}

export const BANNER_LOG_PATH = 'api/v1/bannerlog';

const IMPRESSIONS = 'Log_an_impression_every_time_a_banner_is_viewed';
const CLICKS = 'Log_a_click_every_time_a_viewer_clicks_on_a_banner';
const ADDRESSES = 'Dont_log_any_statistics_for_viewers_using_any_of_the_following_IP_addresses';
const AGENTS = 'Dont_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)';
const ONLY = 'Only_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)';
const WINDOW = 'Default_Ad_Impression_Conversion_Window_(seconds)';
/** Timers fire at once beyond this. */
const LONGEST_TIMER = 2 ** 31 - 1;

const seconds = number({ min: 0, max: 99_999_999 });
const entries = text({ max: 2000 });

export const sponsorSettingsCore: SettingsCore<Record<string, unknown>> = {
  fields: {
    'Time_Between_Banner_Cache_Updates_(seconds)': seconds,
    Anonymise_viewer_IP_addresses: flag(),
    Log_a_request_every_time_a_banner_is_requested: flag(),
    [IMPRESSIONS]: flag(),
    [CLICKS]: flag(),
    [ADDRESSES]: entries,
    [AGENTS]: entries,
    [ONLY]: entries,
    Enable_Conversion_Tracking: flag(),
    [WINDOW]: seconds,
    'Default_Ad_Click_Conversion_Window_(seconds)': seconds,
  },
};

/** What an enterprise's sponsor settings say about a viewer. An agent on the "only" list is logged whatever else holds. */
export function bannerLogging(
  settings: Readonly<Record<string, unknown>>,
  viewer: { readonly ip: string; readonly agent: string },
): BannerLogging {
  const entries = (name: string, separator: RegExp) =>
    String(settings[name] ?? '')
      .split(separator)
      .map((entry) => entry.trim().toLowerCase())
      .filter(Boolean);
  const isAgent = (part: string) => viewer.agent.toLowerCase().includes(part);
  const only = entries(ONLY, /\n/);
  const isIgnored =
    entries(ADDRESSES, /[\s,;]/).includes(viewer.ip.toLowerCase().replace(/^::ffff:/, '')) ||
    entries(AGENTS, /\n/).some(isAgent);
  const counts = only.length ? only.some(isAgent) : !isIgnored;
  return {
    Impressions: counts && settings[IMPRESSIONS] === true,
    Clicks: counts && settings[CLICKS] === true,
    defaultAdImpressionWindow: Math.min(LONGEST_TIMER, (Number(settings[WINDOW]) || 0) * 1000),
  };
}
