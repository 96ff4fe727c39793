import { defaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { takesGuests } from '../../../domain/admin/tenants/guest-entry.ts';
import { flag } from '../../../domain/records/fields.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { postReaction } from '../../../domain/social/posts/post-reaction.ts';
import { authorIdOf, post, type Post } from '../../../domain/social/posts/post.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { badRequest, given } from '../../engine/http/refusal.ts';
import { action, collection, type Collection } from '../../engine/records/collection.ts';
import { hasArchive } from '../../admin/config/data-archives.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { peopleCalled } from '../../admin/users/people-called.ts';
import { countTiles } from '../../engine/records/list-counts.ts';
import { readListRequest, type Query } from '../../engine/records/list-request.ts';
import { findListed, listScope } from '../../engine/records/read-records.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMemberIds } from '../groups/memberships.ts';
import { isListed } from '../groups/person-rows.ts';
import { notifyOfPost, withdrawPost } from './post-notices.ts';
import { addressableGroups, checkedAudience, visiblePosts } from './post-audience.ts';
import { keepCopies } from './post-copies.ts';
import { react, reactionsTo } from './post-reactions.ts';
import { completePosts, postPeople, sharedFiles } from './post-replies.ts';
import { announce, announceChange } from './post-rooms.ts';
import { preparePost } from './post-writes.ts';

const PAGE_SIZE = 10;

function idsIn(text: string): number[] {
  const ids = text
    .split(/[\s,[\]"]+/)
    .filter(Boolean)
    .map(Number);
  if (!ids.every(Number.isSafeInteger)) throw badRequest('Not a list of ids');
  return ids;
}

async function afterWrite(stored: Post, work: Work, before?: Post): Promise<void> {
  await announceChange(work, before, stored);
  await notifyOfPost(work, stored, before);
  const isAbroad = (one?: Post) =>
    one?.groups.some(({ enterprise }) => enterprise.enterprise_id !== stored.enterprise.enterprise_id);
  if (isAbroad(stored) || isAbroad(before)) await keepCopies(work, stored._id, stored);
}

async function change(work: Work, before: Post, changes: Partial<Post>): Promise<Post> {
  const stored = await work.records.update(post, before._id, changes);
  await afterWrite(stored, work, before);
  return stored;
}

/** A feed shows one enterprise, also at the platform's level, where lists show all. */
async function feedScope(work: Work, query: Query) {
  const scope = await listScope(posts, query, work);
  const there: Condition = { path: 'enterprise.enterprise_id', is: scope.enterprise.enterprise_id };
  return { ...scope, listed: { all: [there, scope.listed] }, counted: { all: [there, scope.counted] } };
}

/** A page of those who made the records. */
async function supporters(work: Work, core: AnyCore, condition: Condition, time: string, query: Query) {
  const { page, limit = PAGE_SIZE } = readListRequest(query);
  const found = await work.records.find(core, condition, { sort: `${time}$-1`, limit, skip: (page - 1) * limit });
  const { total } = await work.records.count(core, condition);
  const people = await postPeople(work, found.map(authorIdOf));
  const rows = found.map((row) => ({
    _id: row._id,
    created_by: people.get(authorIdOf(row)!) ?? row.created_by,
    [time]: row[time as 'createdAt'],
  }));
  return { rows, totalCount: total, pages: Math.max(1, Math.ceil(total / limit)) };
}

export const posts: Collection<Post> = collection(post, {
  sort: 'updatedTime$-1',
  visible: visiblePosts,
  hidden: ({ work, record }) => [
    // Authors aren't told which moderator has blocked their post.
    'updated_by',
    ...(!record || record.is_archive ? (['post_file_path', 'post_poster_path'] as const) : []),
    ...(!record && isGuest(work.caller) ? (['tagged_users'] as const) : []),
  ],
  filters: {
    parent_post: ({ value }) => {
      const isShare = { path: 'parent_post_id', from: '0' };
      return value === 'false' ? { not: isShare } : isShare;
    },
    // Feeds go on from their last post, since new ones would shift numbered pages. "~" sorts behind the time itself.
    until: ({ value: time }) => ({ path: 'updatedTime', to: `${time}~` }),
    except: ({ value: ids }) => ({ not: { path: '_id', is: idsIn(ids) } }),
  },
  beforeWrite: preparePost,
  afterWrite: ({ record, work, before }) => afterWrite(record, work, before),
  async otherRemoved({ record, core, work }) {
    if (core.path !== post.path) return;
    await announceChange(work, record as Post);
    await withdrawPost(work, record as Post);
    if (!(record as Post).copy_of) await keepCopies(work, record._id);
  },
  present: completePosts,
  borrowedFiles: sharedFiles,
  actions: {
    like: action({
      takes: { like: flag() },
      async run({ work, record, values: { like } }) {
        const liked = given(record);
        const isChanged = await react(work, liked, 'is_liked', like);
        const { _id, count_likes = 0 } = (await work.records.get(post, liked._id))!;
        const user_profile_id = work.caller.profileId;
        const news = { _id, post_id: _id, user_profile_id, like, count_likes, clickedAction: 'like' } as const;
        if (isChanged) await announce(work, liked, news);
        return news;
      },
    }),
    view: {
      openTo: 'external',
      run: async ({ work, record }) => ({ counted: await react(work, given(record), 'is_viewed', true) }),
    },
    hide: action({
      openTo: 'external',
      takes: { hide: flag() },
      async run({ work, record, values: { hide: isHidden } }) {
        await react(work, given(record), 'is_hidden', isHidden);
        return { isHidden };
      },
    }),
    publish: {
      async run({ work, record }) {
        const [draft, now] = [given(record), work.now.toISOString()];
        // The author may have left a group while the draft was waiting.
        const groups = await checkedAudience(work, draft.groups);
        return change(work, draft, { groups, is_published: true, publish_datetime: now, updatedTime: now });
      },
    },
    unarchive: {
      openTo: 'own',
      run: ({ work, record }) => change(work, given(record), { is_archive: false }),
    },
  },
  reads: {
    // A list without its counts, which would look at every post of the enterprise.
    feed: {
      right: 'VIEW',
      async run({ work, query }) {
        const scope = await feedScope(work, query);
        const limit = scope.request.limit ?? PAGE_SIZE;
        const rows = await findListed(posts, scope, work, { limit: limit + 1 });
        if (rows.length > limit) return { rows: rows.slice(0, limit), hasMore: true };
        // Authors find their archived posts in their own list.
        const isOwn = Number(query['created_by._id']) === work.caller.profileId;
        const isArchived = !isOwn && (await hasArchive(work, 'posts', scope.enterprise.enterprise_id));
        return { rows, hasMore: false, isArchived };
      },
    },
    totals: {
      right: 'STATS',
      run: async ({ work, query }) => countTiles(post, (await feedScope(work, query)).counted, work, undefined),
    },
    // Not open to guests, who see the counts.
    likedby: {
      openTo: 'external',
      run({ work, record, query }) {
        const likes = { all: [reactionsTo(given(record)), { path: 'is_liked', is: true }] };
        return supporters(work, postReaction, likes, 'liked_at', query);
      },
    },
    sharedby: {
      openTo: 'external',
      run({ work, record, query }) {
        const { _id, enterprise } = given(record);
        const shares: Condition[] = [
          { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
          { path: 'parent_post_id', is: _id },
          { path: 'is_published', is: true },
        ];
        return supporters(work, post, { all: shares }, 'createdAt', query);
      },
    },
    taggable: {
      right: 'CREATE',
      async run({ work, query }) {
        const groups = await addressableGroups(work, { path: '_id', is: idsIn(query['groupIds'] ?? '') });
        const ids = await activeMemberIds(
          work,
          groups.map(({ _id }) => _id),
        );
        const { search, limit = PAGE_SIZE } = readListRequest(query);
        const found = await work.records.find(
          userProfile,
          { all: [{ path: '_id', is: ids }, isListed, peopleCalled(search)] },
          { sort: 'f_name$1', limit },
        );
        return found.map(({ _id, f_name, l_name }) => ({ ID: _id, NAME: `${f_name} ${l_name}` }));
      },
    },
    audience: {
      right: 'CREATE',
      async run({ work, query }) {
        const home = query['enterprise.enterprise_id'] ?? String(work.caller.enterprise.enterprise_id);
        const ids = idsIn(query['childEnterpriseIds'] ?? home);
        const among = {
          all: [{ path: 'enterprise.enterprise_id', is: ids }, { search: query['search']?.trim() ?? '' }],
        };
        const settings = await work.records.find(defaultUiSettings, { path: 'enterprise.enterprise_id', is: ids });
        const closed = settings.filter((one) => !takesGuests(one)).map(enterpriseIdOf);
        return (await addressableGroups(work, among)).map(({ _id, group_name, enterprise, is_everyone }) => ({
          _id,
          ID: _id,
          NAME: ids.length > 1 ? `${enterprise.short_name} - ${group_name}` : group_name,
          group_name,
          enterprise,
          is_for_guests: is_everyone && !closed.includes(enterprise.enterprise_id),
        }));
      },
    },
  },
});

export default posts;
