import { group, type Group } from '../../../domain/social/groups/group.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import {
  authorIdOf,
  groupIdOf,
  type AudienceEntry,
  type Post,
  type PostTag,
} from '../../../domain/social/posts/post.ts';
import { flaggedPost } from '../../../domain/social/posts/reports/flagged-post.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { outsideArchives } from '../../admin/config/data-archives.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible } from '../../engine/records/hooks.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { inCircle, isPlatform, mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMemberIds, groupIdsOf, ofGroup, ofPerson } from '../groups/memberships.ts';
import { visibleGroups } from '../groups/visible-groups.ts';

/** Moderators open the posts that are reported to them, and only those. Their lists are like everybody's. */
async function isReportedTo({ caller, records, server }: Work, record: StoredRecord): Promise<boolean> {
  const owner = enterpriseIdOf(record);
  if (!mayActIn(caller, owner) || !(await server.rights.can(caller, 'FLAGGED_POSTS', 'VIEW', owner))) return false;
  return !!(await records.first(flaggedPost, { path: 'post.post_id', is: record._id }));
}

/** The posts that the caller sees. Lists leave drafts out unless they ask for them. */
export async function visiblePosts({ work, query, record }: Visible): Promise<Condition> {
  const { caller } = work;
  const own: Condition = { path: 'created_by._id', is: caller.profileId };
  const published: Condition = { path: 'is_published', is: true };
  if (query?.['is_published'] === 'false') return own;
  if (record && (await isReportedTo(work, record))) return { any: [own, published] };
  const inGroups = isPlatform(caller) ? [] : [{ path: 'groups.group_id', is: await groupIdsOf(work) }];
  const addressed: Condition = { all: [{ path: 'is_blocked', is: false }, ...inGroups] };
  if (!query) return { any: [own, { all: [published, addressed] }] };
  // Authors still find their archived posts in their own list, and can bring each of them back.
  const current =
    Number(query['created_by._id']) === caller.profileId
      ? []
      : await outsideArchives(work, 'posts', ({ archived_through }) => [
          { path: '_id', to: String(archived_through) },
          { path: 'is_archive', is: true },
        ]);
  return { all: [published, { any: [own, addressed] }, ...current] };
}

/**
 * Those of the posts whose author has left their groups since, or was put out. The post stays theirs, but what others say there
 * doesn't concern them. Administrators who post to a child enterprise were never in its groups.
 */
export async function leftBy(work: Work, authorId: number, posts: readonly Post[]): Promise<ReadonlySet<number>> {
  const own = posts.filter((one) => authorIdOf(one) === authorId);
  if (!own.length) return new Set();
  const ids = own.flatMap(({ groups }) => groups.map(groupIdOf));
  const members = await work.records.find(groupMember, { all: [ofPerson(authorId), ofGroup(ids)] });
  const left = own.filter(({ groups }) => {
    const theirs = members.filter((one) => groups.some((entry) => groupIdOf(entry) === one.group.group_id));
    return theirs.length > 0 && !theirs.some((one) => one.membership_status === 'is_active');
  });
  return new Set(left.map(({ _id }) => _id));
}

/** The caller's own groups; for administrators also those of their child enterprises that they see. */
export async function addressableGroups(work: Work, among: Condition): Promise<Group[]> {
  const { caller } = work;
  const mine = new Set(await groupIdsOf(work));
  const active = { all: [among, { path: 'group_status.lookup_name', is: 'ACTIVE' }, await visibleGroups(work)] };
  const administers = (id: number) =>
    id !== caller.enterprise.enterprise_id && mayActIn(caller, id) && inCircle(caller, 'admins', id);
  return (await work.records.find(group, active, { sort: 'group_name$1' })).filter(
    ({ _id, enterprise }) => mine.has(_id) || isPlatform(caller) || administers(enterprise.enterprise_id),
  );
}

const idsAt = (entries: readonly unknown[], ...paths: string[]): number[] => [
  ...new Set(entries.map((entry) => paths.map((path) => Number(valueAt(entry, path))).find(Number.isSafeInteger) ?? 0)),
];

/** The audience as it is stored. A post may keep a group that its author has left since. */
export async function checkedAudience(
  work: Work,
  sent: readonly unknown[],
  before: readonly AudienceEntry[] = [],
): Promise<AudienceEntry[]> {
  const ids = idsAt(sent, 'group_id._id', 'group_id');
  const allowed = (await addressableGroups(work, { path: '_id', is: ids })).map(
    ({ _id, group_name, enterprise }): AudienceEntry => ({ group_id: _id, group_name, enterprise }),
  );
  return ids.map((id) => {
    const entry = [...allowed, ...before].find((one) => groupIdOf(one) === id);
    if (!entry) throw notAllowed('Only its members post to a group', 'REFUSALS.MEMBERS_POST');
    return entry;
  });
}

/** The tags as they are stored: those of people outside the audience are dropped. */
export async function checkedTags(
  work: Work,
  sent: readonly unknown[],
  audience: readonly AudienceEntry[],
  before: readonly PostTag[] = [],
): Promise<PostTag[]> {
  if (!sent.length) return [];
  const members = new Set(await activeMemberIds(work, audience.map(groupIdOf)));
  const ids = idsAt(sent, 'user_profile_id').filter((id) => members.has(id));
  const people = await work.records.find(userProfile, { path: '_id', is: ids });
  return people
    .toSorted((a, b) => ids.indexOf(a._id) - ids.indexOf(b._id))
    .map(({ _id, f_name, l_name }) => ({
      user_profile_id: _id,
      name: `${f_name} ${l_name}`,
      createdAt: before.find((tag) => tag.user_profile_id === _id)?.createdAt ?? work.now.toISOString(),
    }));
}
