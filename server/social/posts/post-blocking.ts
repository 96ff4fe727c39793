import { post } from '../../../domain/social/posts/post.ts';
import type { Work } from '../../engine/work.ts';
import { followAccess } from '../../notifications/index.ts';
import { catchUp } from './post-notices.ts';
import { announceChange } from './post-rooms.ts';

/** Takes a post out of all feeds but its author's, or brings it back. */
export async function setPostBlocked(work: Work, postId: number, blocked: boolean): Promise<void> {
  const before = await work.records.hold(post, postId);
  if (!before || (before.is_blocked ?? false) === blocked) return;
  const stored = await work.records.update(post, postId, { is_blocked: blocked });
  await announceChange(work, before, stored);
  await followAccess(work, { page: 'POST', id: postId });
  if (!blocked) await catchUp(work, stored);
}
