import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { postReaction } from '../../../domain/social/posts/post-reaction.ts';
import {
  groupIdOf,
  isLive,
  post,
  type Post,
  type PostPerson,
  type SharedPost,
} from '../../../domain/social/posts/post.ts';
import { isClosedTo } from '../../admin/users/profile-privacy.ts';
import { passFolder } from '../../engine/files/file-passes.ts';
import { filesIn, fileSpecs, type FilePlace } from '../../engine/files/stored-files.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BorrowedFiles, Present } from '../../engine/records/hooks.ts';
import { isGuest } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { groupIdsOf } from '../groups/memberships.ts';
import { leftBy } from './post-audience.ts';

const withIds = (ids: readonly (number | '' | undefined)[]): Condition => ({
  path: '_id',
  is: [...new Set(ids.filter((id) => typeof id === 'number'))],
});
const byId = <T extends { _id: number }>(records: readonly T[]) => new Map(records.map((one) => [one._id, one]));

/** People as they are now, by their profile ids. */
export async function postPeople(work: Work, ids: readonly (number | undefined)[]): Promise<Map<number, PostPerson>> {
  const records = work.records.settled;
  const profiles = await records.find(userProfile, withIds(ids));
  const accounts = byId(await records.find(userAccount, withIds(profiles.map(accountIdOf))));
  return byId(
    profiles.map((profile) => {
      const account = accounts.get(accountIdOf(profile));
      return {
        ...personOf(profile, account),
        nick_name: account?.nick_name,
        secondLine: profile.user_types?.at(-1)?.user_type_display_name,
        user_types: profile.user_types ?? [],
        sports: profile.sports ?? [],
        is_closed: isClosedTo(profile, work.caller),
      };
    }),
  );
}

/** What guests see of people who haven't posted to them. An id would lead to the name, on the pages of teams. */
export const forGuests = (person?: PostPerson): PostPerson | undefined =>
  person && ({ f_name: person.f_name } as PostPerson);

/** The files of the post that a share shows. */
export async function sharedFiles({ record: { parent_post_id }, work }: BorrowedFiles<Post>): Promise<FilePlace[]> {
  const shared = parent_post_id ? await work.records.get(post, parent_post_id) : undefined;
  if (!shared || !isLive(shared) || shared.is_archive) return [];
  return fileSpecs(post).flatMap(([path, spec]) => filesIn(shared, path, spec));
}

/** Its files are reached through the share, since the share's audience may not be the post's. */
function sharedBy(share: Post, shared: Post | undefined, sent_by: PostPerson | undefined, work: Work): SharedPost {
  const post_id = Number(share.parent_post_id);
  if (!shared || !isLive(shared)) return { post_id, post_text: '', post_type: share.post_type };
  const { post_text, post_type, post_file_name, post_file_label, post_file_ratio, post_poster_name } = shared;
  const { is_archive, publish_datetime, edited } = shared;
  const post_file_path = passFolder(post.path, share._id, work);
  return {
    post_id,
    post_text,
    post_type,
    is_archive,
    publish_datetime,
    edited,
    sent_by,
    ...(!is_archive && post_file_name && { post_file_path, post_file_name, post_file_label, post_file_ratio }),
    ...(!is_archive && post_poster_name && { post_file_thumbnail_path: `${post_file_path}/${post_poster_name}` }),
  };
}

/** Adds the people, the groups, the shared posts and the caller's own reactions, with one read for each. */
export async function completePosts({ records: rows, work }: Present<Post>): Promise<void> {
  if (!rows.length) return;
  const { records, caller } = work;
  const sharedIds = rows.map((row) => row.parent_post_id).filter(Boolean);
  const shared = byId(sharedIds.length ? await records.find(post, withIds(sharedIds)) : []);
  const people = await postPeople(work, [
    ...[...rows, ...shared.values()].map(({ created_by }) => created_by?._id),
    ...rows.flatMap(({ tagged_users = [] }) => tagged_users.map((tag) => tag.user_profile_id)),
  ]);
  const groups = byId(await records.find(group, withIds(rows.flatMap((row) => (row.groups ?? []).map(groupIdOf)))));
  const reactions = await records.find(postReaction, {
    all: [
      { path: 'enterprise.enterprise_id', is: [...new Set(rows.map((row) => row.enterprise.enterprise_id))] },
      { path: 'post_id', is: rows.map((row) => row._id) },
      { path: 'created_by._id', is: caller.profileId },
    ],
  });
  const authorOf = ({ created_by }: Post) => people.get(created_by?._id ?? 0) ?? created_by;
  const left = await leftBy(work, caller.profileId, rows);
  const guestGroups = isGuest(caller) ? await groupIdsOf(work) : undefined;
  const isForCaller = (one: Post) => !guestGroups || one.groups.some((entry) => guestGroups.includes(groupIdOf(entry)));
  for (const row of rows) {
    const own = reactions.find(({ post_id }) => post_id === row._id);
    const isNew = records.changed.has(post.path) && row.createdAt === work.now.toISOString();
    Object.assign(row, {
      created_by: authorOf(row),
      groups: (row.groups ?? []).map((entry) => {
        const [_id, group_name] = [groupIdOf(entry), groups.get(groupIdOf(entry))?.group_name ?? entry.group_name];
        return { ...entry, group_name, group_id: isNew ? _id : { _id, group_name } };
      }),
      tagged_users: (row.tagged_users ?? []).map((tag) => {
        // Guests see how many there are.
        if (isGuest(caller)) return { user_profile_id: 0, name: '' };
        const person = people.get(tag.user_profile_id);
        return person ? { ...tag, name: `${person.f_name} ${person.l_name}`, tagged_user_profile_id: person } : tag;
      }),
      count_likes: row.count_likes ?? 0,
      count_shares: row.count_shares ?? 0,
      count_comments: row.count_comments ?? 0,
      isliked: own?.is_liked === true,
      isHidden: own?.is_hidden === true,
      is_left: left.has(row._id) || undefined,
    } satisfies Partial<Post>);
    if (row.parent_post_id) {
      const parent = shared.get(row.parent_post_id);
      const author = parent && authorOf(parent);
      row.parent_post = sharedBy(row, parent, parent && isForCaller(parent) ? author : forGuests(author), work);
    }
    if (row.post_poster_name && !row.is_archive)
      row.post_file_thumbnail_path = `${row.post_poster_path}/${row.post_poster_name}`;
  }
}
