import { inject, Injectable } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { groupLimits, isFull, type GroupLimits } from '../../../domain/social/groups/group-limits.ts';
import {
  groupMember,
  type CoordinatorChange,
  type GroupInvitation,
  type GroupMember,
  type GroupMembershipChange,
} from '../../../domain/social/groups/group-member.ts';
import { group, type Group } from '../../../domain/social/groups/group.ts';
import {
  MEMBERSHIP_REFUSED,
  MEMBERSHIP_TRANSITIONS,
  type MembershipAction,
} from '../../../domain/social/groups/membership-transitions.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { ApiError } from '../../core/rest/api-error.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { session } from '../../core/session/session.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';

export const GROUP_IS_FULL = 'COMMON_VALIDATION_MESSAGES.VALID_GROUP_MEMBERS';

/** What every change says of its group. */
export const subjectOf = ({ _id, group_name, enterprise }: Group) => ({
  group: { group_id: _id, group_name },
  enterprise,
});

/** The requests of the group pages. Others change groups and memberships all the time, so reads bypass the cache. */
@Injectable({ providedIn: 'root' })
export class GroupsService {
  readonly #groups = inject(Collections).of(group);
  readonly #members = inject(Collections).of(groupMember);
  readonly #configuration = inject(ConfigurationService);
  readonly #cacheSettings = inject(PageCacheSettings);

  /** Only where the enterprise has switched on the page's cache does a list come from it; a search never does. */
  async getAll(query: readonly QueryPart[], force: boolean): Promise<ListReply<Group>> {
    const { cacheEnabled, forceRefresh, syncFreq } = await this.#cacheSettings.getCacheSettings('GROUP');
    const searches = query.some(([key, value]) => key === 'search' && value);
    return this.#groups.list(query, force || searches || !cacheEnabled || !!forceRefresh, syncFreq);
  }
  get(id: number | string): Promise<Group> {
    return this.#groups.get(id, [], true);
  }
  getGroupsActiveViewData(query: readonly QueryPart[]): Promise<ListReply<GroupMember>> {
    return this.#members.list([['memberStatus', true], ...query], true);
  }

  /** Takes a transition for a member, or for oneself. */
  change(action: MembershipAction, of: Group, member?: GroupMember): Promise<unknown> {
    return this.groupsMembersStatus(of._id, {
      ...subjectOf(of),
      currentStatus: MEMBERSHIP_TRANSITIONS[action].to,
      previousStatus: action === 'REQUEST' ? undefined : (member?.membership_status ?? of.current_status),
      user_profile: member?.user_profile ?? null,
    });
  }
  groupsMembersStatus(id: number, change: GroupMembershipChange): Promise<unknown> {
    return this.#ask('membership', id, change);
  }
  inviteMembersGroup(invitation: GroupInvitation, id: number): Promise<unknown> {
    return this.#ask('invite', id, invitation);
  }
  updateAdmin(of: Group, user_profile: NamedPerson, is_coordinator: boolean): Promise<unknown> {
    const change: CoordinatorChange = { ...subjectOf(of), user_profile, is_coordinator };
    return this.#ask('coordinator', of._id, change);
  }

  async limits(enterpriseId: number | string = session.selectedEnterpriseId): Promise<GroupLimits> {
    const settings = await this.#configuration.getgeneralsettings(String(enterpriseId));
    return groupLimits(settings.rows[0]?.configoption_json.generalConfigOptions);
  }
  /** The warning for a group that has no place left. */
  async refusalWhenFull(of: Group): Promise<string | false> {
    return isFull(of, await this.limits(of.enterprise.enterprise_id)) && GROUP_IS_FULL;
  }

  /** A refusal arrives as a successful reply with a code; callers get it like any failed request. */
  async #ask(action: string, id: number, body: object): Promise<unknown> {
    const reply = await this.#groups.run<{ code?: string; message?: string }>(action, body, id);
    if (reply.code === String(MEMBERSHIP_REFUSED)) throw new ApiError({ status: 409, error: reply });
    return reply;
  }
}
