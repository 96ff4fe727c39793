/*
 * Gathers what currently holds for one board, from its match, the teams entered, the enterprise's
 * settings and the elements it has switched off. `rulesOf` reads them one after another and folds
 * them into a single read-only object, so a change in the records shows only after another call. A
 * board without a match has no closing time, no teams and the period meant for times without an
 * event.
 */
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import {
  firstDashboardSettings,
  type DashboardSettings,
  type LumoraSettingsEntry,
} from '../../../domain/health/board-settings.ts';
import { weighed, type FanMetricKind, type Points } from '../../../domain/health/boards/fan-metric.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { star, type StarWithProfile } from '../../../domain/social/profiles/star.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { Work } from '../../engine/work.ts';
import { elementsOff } from '../wellness/elements-off.ts';
import type { EventBoard } from './event-board.ts';
import { ELEMENTS } from './stored-boards.ts';

const MOST_CARDS = 12;
/** Apps report what was done in the last seconds of a match after its end. */
const LATE_REPORTS_MS = 60_000;
const { DASHBOARD_SETTINGS, LUMORA_SETTINGS } = configOptionNamesEnum;

/** What holds for a board and can change while it is open. */
export interface BoardRules {
  /**
   * Empty when the enterprise has switched cheers off, otherwise the first `MOST_CARDS` active
   * stars by full name.
   */
  readonly stars: readonly Stored<StarWithProfile>[];
  /** Those that play. */
  readonly teams: ReadonlySet<number>;
  readonly weights: Points;
  /** What the enterprise doesn't measure. */
  readonly off: readonly FanMetricKind[];
  readonly labels: Partial<DashboardSettings['dashboard_lables']>;
  /** In milliseconds, between two messages. */
  readonly period: number;
  /** Only some see the event, and not for ever. */
  readonly isPrivate: boolean;
  /**
   * Milliseconds since 1970, like `closesAt`; 0 when there is no match.
   */
  readonly opensAt: number;
  /**
   * Infinity without a match, and 0, which is long past, when the match is cancelled or disabled.
   */
  readonly closesAt: number;
}

/**
 * A match that ends at 18:00:00 closes at 18:01:00.
 */
const closingOf = ({ is_canceled, is_enabled, end_datetime }: Event) =>
  is_canceled || !is_enabled ? 0 : Date.parse(end_datetime) + LATE_REPORTS_MS;

export async function rulesOf(work: Work, { about }: EventBoard): Promise<BoardRules> {
  const { records } = work;
  const enterpriseId = about.enterprise.enterprise_id;
  const own: Condition = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const matchId = about.iot_event?.iot_event_id;
  const match = matchId && (await records.get(event, matchId));
  const entered = matchId
    ? await records.find(eventParticipant, {
        all: [
          { path: 'iot_event.iot_event_id', is: matchId },
          { path: 'is_enabled', is: true },
        ],
      })
    : [];
  const options = await records.find(configOption, {
    all: [own, { path: 'configoption_name', is: [DASHBOARD_SETTINGS, LUMORA_SETTINGS] }],
  });
  // Undefined when the enterprise has not saved the option; the uses below cope with that.
  const settingsIn = (name: string) => options.find((one) => one.configoption_name === name)?.configoption_json;
  const weights = settingsIn(LUMORA_SETTINGS);
  // Saved settings replace the defaults key by key, and spreading undefined changes nothing. The
  // merge is shallow: saved `dashboard_lables` replace the default labels as a whole.
  const periods = { ...firstDashboardSettings, ...(settingsIn(DASHBOARD_SETTINGS) as Partial<DashboardSettings>) };
  const unmeasured = (await elementsOff(work, enterpriseId)).map((one) => one.wellness_element_name);
  // `ELEMENTS` leads from a kind to the element's stored name, which can differ, as HEART_RATE and
  // 'Heart Rate' do.
  const off = (Object.keys(ELEMENTS) as FanMetricKind[]).filter((kind) => unmeasured.includes(ELEMENTS[kind]));
  // A disabled match counts as private whatever its privacy type. The settings are in seconds, so
  // 5 becomes a period of 5000.
  return {
    stars: off.includes('CHEERS')
      ? []
      : await records.find(
          star,
          { all: [own, { path: 'status.lookup_name', is: 'ACTIVE' }] },
          { sort: 'full_name$1', limit: MOST_CARDS },
        ),
    teams: new Set(entered.map(({ team }) => team.team_id)),
    weights: weighed(Array.isArray(weights) ? (weights as LumoraSettingsEntry[]) : []),
    off,
    labels: periods.dashboard_lables,
    period: 1000 * (match ? periods.scheduler_frequency_in_event_sec : periods.scheduler_frequency_no_event_sec),
    isPrivate: !!match && !(match.is_enabled && match.privacy_type.lookup_name === 'PUBLIC'),
    opensAt: match ? Date.parse(match.start_datetime) : 0,
    closesAt: match ? closingOf(match) : Infinity,
  };
}
