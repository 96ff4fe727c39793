import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { commentKinds } from '../../../domain/social/posts/comments/comment.ts';
import { postReaction } from '../../../domain/social/posts/post-reaction.ts';
import { post } from '../../../domain/social/posts/post.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { supplement } from '../../engine/records/supplement.ts';

const published: Condition = {
  all: [{ path: 'is_published', is: true }, { not: { path: 'is_blocked', is: true } }],
};
/** Ids are never negative, and a path without one has no key. */
const hasId = (path: string): Condition => ({ path, from: '0' });

/** What a person has written, shared and given a hi-five. Drafts are their own business. */
export default supplement(userProfile, async ({ _id, enterprise }, { records, caller }) => {
  const theirs: Condition[] = [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    { path: 'created_by._id', is: _id },
  ];
  const posts = await records.count(
    post,
    { all: [...theirs, { not: hasId('copy_of') }] },
    { published, shares: { all: [published, hasId('parent_post_id')] }, drafts: { path: 'is_published', is: false } },
  );
  const comments = await records.count(commentKinds.POST.core, { all: theirs });
  const likes = await records.count(postReaction, { all: [...theirs, { path: 'is_liked', is: true }] });
  return {
    count_posts_published: posts.published,
    count_posts_shares: posts.shares,
    count_posts_comments: comments.total,
    count_posts_likes: likes.total,
    ...(_id === caller.profileId && { count_posts_drafts: posts.drafts }),
  };
});
