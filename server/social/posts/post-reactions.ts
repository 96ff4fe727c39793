import { postReaction, type PostReaction } from '../../../domain/social/posts/post-reaction.ts';
import { post, type Post } from '../../../domain/social/posts/post.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';

export const reactionsTo = ({ _id, enterprise }: Pick<Post, '_id' | 'enterprise'>): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    { path: 'post_id', is: _id },
  ],
});

/** Sets one of the caller's marks on a post, whose lock must be held. Returns whether that changed anything. */
export async function react(work: Work, to: Post, mark: keyof PostReaction & `is_${string}`, on: boolean) {
  const mine = { all: [reactionsTo(to), { path: 'created_by._id', is: work.caller.profileId }] };
  const before = await work.records.first(postReaction, mine);
  if ((before?.[mark] ?? false) === on) return false;
  const changes = { [mark]: on, ...(mark === 'is_liked' && { liked_at: work.now.toISOString() }) };
  if (before) await work.records.update(postReaction, before._id, changes);
  else await work.records.insert(postReaction, { enterprise: to.enterprise, post_id: to._id, ...changes });
  return true;
}

/** Written and read through the posts' own actions only. */
export default collection(postReaction, {
  access: { write: 'nobody' },
  async otherRemoved({ record, core, work }) {
    if (core.path === post.path) await work.records.removeAll(postReaction, reactionsTo(record as Post));
  },
});
