/*
 * Changes the status of user accounts, and reads and writes data around them: groups to hand over,
 * the user report and summary statistics per sport. A status change runs from changeStatus, which
 * asks and collects the groups, to updateUserStatus, which patches the profile with a status found
 * by getUserStatus. Afterwards the person is logged out if the account was closed, or else the
 * user list is told to refresh. Statistics go to a collection whose path is built from the name of
 * the sport.
 */
import { inject, Injectable } from '@angular/core';
import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import type { HandedGroup, OrganizedGroup, Successor } from '../../../domain/admin/users/group-hand-over.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { AthleteSummaryStats } from '../../../domain/sports/statistics/career-stats.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { Dialogs } from '../dialogs/dialogs.ts';
import { EventBusService } from '../event-bus.ts';
import { LoggerService } from '../logger.ts';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { RecordLookups } from '../records/record-lookups.ts';
import { AuthService } from '../rest/auth-service.ts';
import { Collections } from '../rest/collections.ts';
import { inOwnLanguage } from '../rest/in-own-language.ts';
import { queryText, type QueryPart } from '../rest/query-text.ts';
import { Refusals } from '../rest/refusals.ts';
import { SessionService } from '../session/session-service.ts';
import { session } from '../session/session.ts';

const { ACTIVE, INACTIVE, DEACTIVATE } = recordStatusEnum;

/** Named after the state that the person is in: ACTIVATE inactivates an active one. DEACTIVATE closes one's own account. */
const CHANGES = {
  ACTIVATE: { to: INACTIVE, question: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_INACTIVATE', done: 'INACTIVATE' },
  INACTIVATE: { to: ACTIVE, question: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_ACTIVATE', done: 'ACTIVATE' },
  DEACTIVATE: {
    to: DEACTIVATE,
    question: { title: 'ACCOUNT.ARE_YOU_SURE', text: 'ACCOUNT.DEACTIVATE' },
    done: DEACTIVATE,
  },
} as const;
type StatusAction = keyof typeof CHANGES;
/**
 * The status may be missing here. changeStatus then treats the person as not inactive and does not
 * activate them.
 */
type Person = Pick<UserProfile, '_id' | 'enterprise'> & Partial<Pick<UserProfile, 'status' | 'participant_groups'>>;

type Summary = Pick<AthleteSummaryStats, 'enterprise' | 'user_profile_id' | 'stats' | 'is_enabled'>;

/**
 * Underscores go and the rest is lower-cased: TRACK_FIELD gives the path
 * trackfieldathletesummarystats. Reading, creating and updating share this, so they reach the same
 * collection.
 */
const summariesOf = (sport: string) => ({
  path: `${sport.replaceAll('_', '').toLowerCase()}athletesummarystats`,
  display: 'user_profile_id',
});

@Injectable({ providedIn: 'root' })
export class UserService {
  readonly #collections = inject(Collections);
  readonly #profiles = this.#collections.of(userProfile);
  readonly #rest = inject(AuthService);
  readonly #configuration = inject(ConfigurationService);
  readonly #lookups = inject(RecordLookups);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #events = inject(EventBusService);
  readonly #session = inject(SessionService);
  readonly #logger = inject(LoggerService);

  /** Asks, and changes the status. `handOver` finds the groups their new organizers, or calls the change off. */
  async changeStatus(
    user: Person,
    action: StatusAction,
    handOver?: () => Promise<readonly HandedGroup[] | undefined>,
  ): Promise<void> {
    if (!(await this.#dialogs.confirm(CHANGES[action].question))) return;
    // Activation continues only from INACTIVE. In another state the method ends here without a
    // message, although the question was answered.
    if (action === 'INACTIVATE' && user.status?.lookup_name !== INACTIVE) return;
    try {
      // Groups are handed over only when an active person is inactivated. An empty list still
      // counts as a go-ahead, because an empty array is truthy; only undefined from handOver stops
      // the change.
      const groups = action === 'ACTIVATE' && handOver ? await handOver() : [];
      if (groups) await this.updateUserStatus(action, user, groups);
    } catch (error) {
      // Failures of the hand-over and of the update both end here: they are logged and shown, and
      // the caller's promise still resolves.
      this.#logger.setLoggerError('UserService', 'changeStatus', error);
      this.#refusals.show(error);
    }
  }

  /**
   * Does the change without asking, and lets a failure reach the caller. For the action ACTIVATE,
   * `to` is INACTIVE, so is_enabled becomes false; the other two actions send true, closing an
   * account included.
   */
  async updateUserStatus(action: StatusAction, user: Person, groups: readonly HandedGroup[] = []): Promise<void> {
    const { to, done } = CHANGES[action];
    // The patch sends the selected enterprise in place of the person's own, so this flag is taken
    // from the person first and spread in last, where it wins over a flag of the selected one.
    const { default_enterprise } = user.enterprise as { default_enterprise?: boolean };
    // The status is awaited while the argument is being built, so a status that cannot be found
    // throws before patch is called.
    await this.#profiles.patch(user._id, {
      is_enabled: to !== INACTIVE,
      enterprise: { ...this.#lookups.getSelcetedEnterpriseObj(), default_enterprise },
      status: await this.getUserStatus(to, user),
      participant_groups: user.participant_groups,
      dependent_groups: groups,
    });
    // Reached only after the patch has succeeded. The key ends in what was done, not in the
    // action's name: ACTIVATE shows TOAST_SUCCESS_INACTIVATE.
    this.#notices.displaytoastMessage(`COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${done}`);
    // The server has ended a closed account's session, so the local one is cleared too.
    if (to === DEACTIVATE) this.#session.logoutUser();
    else this.#events.publish(eventTopicsEnum.refreshUserList);
  }

  /** Fails without the code, so that no change goes out with the flag alone. */
  async getUserStatus(name: string, { enterprise }: Person) {
    // The options are those of the person's enterprise, which may differ from the selected one
    // that the patch sends.
    const statuses = await this.#configuration.lookupOptions('USER_STATUSES', '', enterprise.enterprise_id);
    const status = statuses.find(({ lookup_name }) => lookup_name === name);
    if (!status) throw new Error(`USER_STATUSES has no status ${name}`);
    return { lookup_id: status.lookup_id, lookup_name: status.lookup_name };
  }

  getUserOraganizedGroups(profileId: number): Promise<OrganizedGroup[]> {
    return this.#rest.read(`api/v1/organizedgroups?user_profile_id=${profileId}`, { fresh: true });
  }
  /** Those who can take the group over: its other members, or else the enterprise's administrator. */
  getGroupMembers(groupId: number): Promise<Successor[]> {
    return this.#rest.read(`api/v1/groupsuccessors?group_id=${groupId}`, { fresh: true });
  }

  /**
   * The filters count only together with a search text or isFiltered. With neither, a given STATUS
   * is left out and the report covers everything in that respect.
   */
  getReportFile(search: string, isFiltered: boolean, STATUS = '', userType = '', salesrep = '', buyer = '') {
    const filters = queryText(Object.entries({ STATUS, salesrep, buyer, userType }));
    const language = queryText([inOwnLanguage()]);
    // The search text is encoded here because it does not pass through queryText. The inner test
    // avoids a dangling ampersand: a search for "a b" without filter text gives &search=a%20b.
    const narrowed = search || isFiltered ? `&search=${encodeURIComponent(search)}${filters && `&${filters}`}` : '';
    return this.#rest.read<{ fileName: string }>(
      `api/v1/crmusers?type=report${narrowed}${language && `&${language}`}`,
      {
        fresh: true,
      },
    );
  }

  /** Without a row, nothing is stored yet. */
  getUserSummaryStatsData(profileId: number, sport: string, mobileCondition = '', enterpriseId?: number) {
    // A given enterpriseId wins, even 0, since ?? gives way only to null and undefined. Otherwise
    // the selected enterprise is used, provided that mobileCondition is not empty.
    const here: QueryPart = [
      'enterprise.enterprise_id',
      enterpriseId ?? (mobileCondition && session.selectedEnterpriseId),
    ];
    // mobileCondition is appended as it stands, so it has to bring its own leading ampersand and
    // encoding.
    const query = queryText([['user_profile_id', profileId], here]) + mobileCondition;
    return this.#rest.read<ListReply<AthleteSummaryStats>>(`api/v1/${summariesOf(sport).path}?${query}`, {
      fresh: true,
    });
  }
  createSummaryStats(summary: Summary, sport: string): Promise<AthleteSummaryStats> {
    return this.#collections.of<AthleteSummaryStats>(summariesOf(sport)).createFirst(summary);
  }
  /** Refused when somebody has changed the `stored` one since it was read. */
  updateSummaryStats(summary: Summary, stored: AthleteSummaryStats, sport: string): Promise<AthleteSummaryStats> {
    const client = this.#collections.of<AthleteSummaryStats>(summariesOf(sport));
    // From `stored` come only the id and the time of its last change; the new content is `summary`
    // alone.
    return client.update(stored._id, summary, undefined, stored.updatedAt);
  }
}
