import { group } from '../../../domain/social/groups/group.ts';
import { postRoomOf, type CommentAction, type PostNews } from '../../../domain/social/posts/post-news.ts';
import { groupIdOf, isLive, post, type Post } from '../../../domain/social/posts/post.ts';
import { isGuest, isPlatform, type Caller } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMembersAmong } from '../groups/memberships.ts';

/** Tells those who read the groups now, after the commit. Nobody can join a room, or send on one. */
async function announceIn(work: Work, groupIds: readonly number[], owner: number, news: PostNews): Promise<void> {
  if (!groupIds.length) return;
  const { records, server } = work;
  const groups = await records.settled.find(group, {
    all: [
      { path: '_id', is: groupIds },
      { path: 'enterprise.enterprise_id', is: owner },
      { path: 'group_status.lookup_name', is: 'ACTIVE' },
    ],
  });
  // Only who is connected can be told, so a large group costs no more than its open windows.
  const listening = server.sockets.connectedProfiles();
  for (const one of groups) {
    const { _id, is_everyone } = one;
    const ids = await activeMembersAmong(work, one, listening);
    const reads = (caller: Caller) => ids.has(caller.profileId) || isPlatform(caller);
    const isGuestHere = (caller: Caller) => isGuest(caller) && caller.enterprise.enterprise_id === owner;
    const room = postRoomOf(_id);
    work.afterCommit(() => {
      server.sockets.toCallers(reads, room, { ...news, room });
      // Not told who has liked it.
      if (is_everyone) server.sockets.toCallers(isGuestHere, room, { ...news, user_profile_id: undefined, room });
    });
  }
}

const roomsOf = (one?: Post) => (one && isLive(one) ? one.groups.map(groupIdOf) : []);

export const announce = (work: Work, one: Post, news: PostNews) =>
  announceIn(work, roomsOf(one), one.enterprise.enterprise_id, news);

/** A post has been made, changed or removed: its groups, former and new, hear of it. */
export async function announceChange(work: Work, before?: Post, after?: Post): Promise<void> {
  const { _id, enterprise, parent_post_id } = (after ?? before)!;
  const [old, now] = [roomsOf(before), roomsOf(after)];
  const tell = (ids: number[], news: PostNews) => announceIn(work, ids, enterprise.enterprise_id, news);
  const came = now.filter((id) => !old.includes(id));
  // A group that the post has left hears of an edit: some of its members may still read it, through another group or
  // as its author.
  await tell(old, after ? { _id, clickedAction: 'edit' } : { _id, clickedAction: 'delete', deletePost: true });
  await tell(came, { _id, clickedAction: 'create' });
  const shared = parent_post_id ? await work.records.get(post, parent_post_id) : undefined;
  if (shared)
    await announce(work, shared, { _id: shared._id, clickedAction: 'share', count_shares: shared.count_shares ?? 0 });
}

/** To be called after a comment has been written, changed or removed. */
export async function announceComments(work: Work, postId: number, commentAction: CommentAction): Promise<void> {
  const found = await work.records.get(post, postId);
  if (!found) return;
  const commentsCount = found.count_comments ?? 0;
  await announce(work, found, {
    _id: postId,
    clickedAction: 'comment',
    editComment: true,
    commentAction,
    commentsCount,
  });
}
