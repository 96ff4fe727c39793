/*
 * Ties each kind of listed row to the fields that the row rules may read, and builds one rule out
 * of a separate rule for each kind. A row says what it is by its page_name. byKind looks up the
 * rule under that name, runs it and turns a plain boolean into a rule answer, which the judge of
 * offered actions compares with what the action expects.
 */
import { listPageNamesEnum as lists } from '../constants/list-page-names.ts';
import { pageEnum } from '../constants/pages.ts';
import { trackViewNamesEnum } from '../constants/track-views.ts';
import type { Poll } from '../engagement/polls/poll.ts';
import type { Survey } from '../engagement/surveys/survey.ts';
import type { TreasureHunt } from '../engagement/treasure-hunts/treasure-hunt.ts';
import type { Event } from '../events/event.ts';
import type { FacilityReservation } from '../facilities/reservations/reservation.ts';
import type { PersonId } from '../records/actor.ts';
import type { Group } from '../social/groups/group.ts';
import type { RowContext, RowRule, RuleAnswer } from './row-context.ts';

type Lookup = { readonly lookup_name?: string };
/**
 * Lets the rules compare two dates with > in whatever form the rows hold them. Both sides should
 * have the same form, since a text date against a number compares as NaN and gives false.
 */
type Comparable = number | string | Date;

interface Organized {
  readonly organizer?: { readonly user_profile_id?: PersonId };
  readonly coordinators?: readonly { readonly user_profile_id?: PersonId }[];
}
interface EventStatus {
  readonly status?: { readonly is_closed?: boolean; readonly is_canceled?: boolean };
}
/** What the rules read of listed records, by the `page_name` that lists stamp on their rows. */
export interface ListedRows {
  readonly [lists.EVENTS]: Event;
  readonly [lists.LIVE_EVENTS]: Event;
  readonly [lists.BUY_LIVE_EVENTS]: Event;
  readonly [lists.EVENT_TICKETS]: EventStatus;
  readonly [lists.EVENT_BUY_TICKETS]: EventStatus;
  readonly [lists.EVENT_REQUESTED_TICKETS]: EventStatus;
  readonly [lists.GROUPS]: Group;
  readonly [lists.POLLS]: Poll;
  readonly [pageEnum.Surveys]: Survey;
  readonly [lists.PROJECTS]: Organized;
  readonly [lists.FACILITIES]: { readonly created_by?: PersonId };
  readonly [lists.RESERVATIONS]: FacilityReservation;
  readonly [lists.USERS]: { readonly userProfileId?: PersonId };
  readonly [pageEnum.USERS]: { readonly _id?: number; readonly status?: Lookup };
  readonly [pageEnum.ENTERPRISES]: { readonly _id?: number; readonly parent_enterprise_id?: { readonly _id?: number } };
  readonly [lists.EFFORT_LOGS]: { readonly status?: Lookup };
  readonly [trackViewNamesEnum.ABSENCE]: { readonly start?: string };
  readonly [lists.TREASURE_HUNTS]: TreasureHunt;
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

/**
 * A plain true or false is the short form; a full answer can also replace the title and label of
 * the action. Undefined means that the rule cannot tell, which is not the same as false: the
 * action is then offered only if its entry has unlessRefused.
 */
type Answer = RuleAnswer | boolean | undefined;
/**
 * Gives every rule the row type of its own kind, so that reading a field which ListedRows does not
 * name fails to compile. Kinds may be left out.
 */
type KindRules = { readonly [Kind in keyof ListedRows]?: (row: ListedRows[Kind], context: RowContext) => Answer };

/** A rule that judges each kind of list in its own way, and all the others alike. */
export const byKind = (rules: KindRules, others?: boolean): RowRule => {
  // A Map finds only the names that were given, where a plain object would also answer to
  // inherited ones such as "toString". The cast drops the link between a name and its row type, so
  // the name on the row has to be right.
  const known = new Map(Object.entries(rules)) as Map<unknown, (row: object, context: RowContext) => Answer>;
  return (row, context) => {
    // Where a record has a page_name of its own, the judge of offered actions puts listedAs in its
    // place before it calls the rule.
    const rule = known.get((row as { page_name?: string }).page_name);
    // The fallback is for kinds without a rule. A rule that returns undefined does not fall back
    // to it.
    const answer = rule ? rule(row, context) : others;
    return typeof answer === 'boolean' ? { answer } : answer;
  };
};
