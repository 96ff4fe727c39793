import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { trackViewNamesEnum } from '../constants/track-views.ts';
import type { DateValue } from '../dates/date-text.ts';
import type { PersonId } from '../records/actor.ts';
import type { RowContext, RowRule, RuleAnswer } from './row-context.ts';

type Lookup = { readonly lookup_name?: string };
type Comparable = number | string | Date;

interface Organized {
  readonly organizer?: { readonly user_profile_id?: PersonId };
  readonly coordinators?: readonly { readonly user_profile_id?: PersonId }[];
}
interface EventStatus {
  readonly status?: { readonly is_closed?: boolean; readonly is_canceled?: boolean };
}
interface EventRow extends Organized, EventStatus {
  readonly event_location_type?: Lookup;
  readonly privacy_type?: Lookup;
  readonly invite_all?: boolean;
  readonly Requested?: boolean;
  readonly enterprise?: { readonly enterprise_id?: number };
  readonly start_datetime?: DateValue;
  /** The person's own registration. */
  readonly eventRegistrationData?: {
    readonly _id?: number;
    readonly registration_status?: { readonly is_active?: boolean };
    readonly check_in_datetime?: DateValue;
    readonly check_out_datetime?: DateValue;
  };
}
interface GroupRow extends Organized {
  readonly group_status?: Lookup;
  /** The page that the group belongs to, for groups of events. */
  readonly source_page?: { readonly page_name?: string };
  /** What the server lets the person do with the group. */
  readonly actions?: {
    readonly activate_status?: boolean;
    readonly invite_status?: boolean;
    readonly delete_status?: boolean;
    readonly call_status?: boolean;
    readonly request_status?: boolean;
  };
}
interface QuestionRow extends Organized {
  readonly start_datetime?: DateValue;
  readonly end_datetime?: DateValue;
  readonly canceled_status?: boolean;
  readonly enabled_status?: boolean;
  readonly statusDisplay?: string;
}
interface ReservationRow {
  readonly created_by?: PersonId;
  readonly reserved_by?: { readonly user_profile_id?: PersonId };
  readonly is_canceled?: boolean;
  readonly is_closed?: boolean;
  readonly check_in_datetime?: DateValue;
  readonly check_out_datetime?: DateValue;
  readonly extended_end_datetime?: DateValue;
}

/** What the rules read of listed records, by the `page_name` that lists stamp on their rows. */
export interface ListedRows {
  readonly [lists.EVENTS]: EventRow;
  readonly [lists.LIVE_EVENTS]: EventRow;
  readonly [lists.BUY_LIVE_EVENTS]: EventRow;
  readonly [lists.EVENT_TICKETS]: EventStatus;
  readonly [lists.EVENT_BUY_TICKETS]: EventStatus;
  readonly [lists.EVENT_REQUESTED_TICKETS]: EventStatus;
  readonly [lists.GROUPS]: GroupRow;
  readonly [lists.POLLS]: QuestionRow & { readonly pollVoteEnable?: boolean };
  readonly [pageEnum.Surveys]: QuestionRow & { readonly surveyVoteEnable?: boolean; readonly count_responses?: number };
  readonly [lists.PROJECTS]: Organized;
  readonly [lists.FACILITIES]: { readonly created_by?: PersonId };
  readonly [lists.RESERVATIONS]: ReservationRow;
  readonly [lists.USERS]: { readonly userProfileId?: PersonId };
  readonly [pageEnum.USERS]: { readonly _id?: number; readonly status?: Lookup };
  readonly [pageEnum.ENTERPRISES]: { readonly _id?: number; readonly parent_enterprise_id?: { readonly _id?: number } };
  readonly [lists.EFFORT_LOGS]: { readonly status?: Lookup };
  readonly [trackViewNamesEnum.ABSENCE]: { readonly start?: DateValue };
  readonly [lists.TREASURE_HUNTS]: Organized & { readonly status?: string };
  readonly [lists.TREASURE_HUNTS_CLUES]: { readonly status?: string };
  readonly [lists.TOURNAMENT_EVENT_MEMBERS]: { readonly status?: string };
  readonly [lists.TOURNAMENT_EVENT_PARTICIPANTS]: {
    readonly tournamentEventCurrentDate?: Comparable;
    readonly tournamentEventEndDate?: Comparable;
    readonly tournamentEventStatus?: string;
  };
  readonly [lists.NOTIFICATIONS]: { readonly is_published?: boolean; readonly user_profile_id?: PersonId };
  readonly [lists.DIGITAL_ASEETS]: {
    readonly is_published?: boolean;
    readonly is_downloadable?: boolean;
    readonly created_by?: PersonId;
  };
  readonly [lists.REPORT_SUBMISSIONS]: { readonly status?: Lookup };
  readonly [lists.SPORTS_MANAGER]: { readonly sportsManagerObj?: { readonly sport_id?: number } };
  readonly email: { readonly email_status?: Lookup };
  readonly datapublish: { readonly last_synced_date?: Comparable; readonly original_last_published_date?: Comparable };
  readonly donations: object;
  readonly Callrecords: object;
  readonly workPayroll: object;
  readonly 'Work Payprofiles': { readonly isEnabled?: boolean };
}

type Answer = RuleAnswer | boolean | undefined;
type KindRules = { readonly [Kind in keyof ListedRows]?: (row: ListedRows[Kind], context: RowContext) => Answer };

/** A rule that judges each kind of list in its own way, and all the others alike. */
export const byKind = (rules: KindRules, others?: boolean): RowRule => {
  const known = new Map(Object.entries(rules)) as Map<unknown, (row: object, context: RowContext) => Answer>;
  return (row, context) => {
    const rule = known.get((row as { page_name?: string }).page_name);
    const answer = rule ? rule(row, context) : others;
    return typeof answer === 'boolean' ? { answer } : answer;
  };
};
