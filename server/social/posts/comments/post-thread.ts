import type { TenantRecord } from '../../../../domain/records/references.ts';
import { isBy } from '../../../../domain/social/posts/comments/comment-rules.ts';
import type { PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import type { CommentAction } from '../../../../domain/social/posts/post-news.ts';
import { groupIdOf, isLive, nameOfPost, type Post } from '../../../../domain/social/posts/post.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { notify, withdraw } from '../../../notifications/index.ts';
import { activeMemberIds, groupIdsOf } from '../../groups/memberships.ts';
import { announceComments } from '../post-rooms.ts';

/** The record that is commented on. */
export interface Host extends TenantRecord {
  is_published: boolean;
  count_comments?: number;
}

/** What a kind of record adds to its comments. */
export interface ThreadRules {
  /** Asked of someone who may read the record. */
  mayComment?(work: Work, host: Host): Promise<boolean>;
  changed?(work: Work, hostId: number, action: CommentAction): Promise<void>;
  created?(work: Work, comment: PostComment, host: Host, parent?: PostComment): Promise<void>;
  removed?(work: Work, comment: PostComment, hostId: number): Promise<void>;
}

const COMMENTED = {
  en: '{actor} commented on your post',
  hd: '{actor} ने आपकी पोस्ट पर टिप्पणी की',
  sp: '{actor} comentó tu publicación',
  te: '{actor} మీ పోస్ట్‌పై కామెంట్ చేశారు',
};
const REPLIED = {
  en: '{actor} replied to your comment',
  hd: '{actor} ने आपकी टिप्पणी का जवाब दिया',
  sp: '{actor} respondió a tu comentario',
  te: '{actor} మీ కామెంట్‌కు ప్రత్యుత్తరం ఇచ్చారు',
};

export const postThread: ThreadRules = {
  // Moderators read posts to groups that they are not in.
  async mayComment(work, host: Post) {
    if (!isLive(host)) return false;
    if (isBy(host, work.caller.profileId) || isPlatform(work.caller)) return true;
    const mine = await groupIdsOf(work);
    return host.groups.some((entry) => mine.includes(groupIdOf(entry)));
  },
  changed: announceComments,
  async created(work, _comment, host: Post, parent) {
    const about = { page: 'POST', id: host._id, name: nameOfPost(host) } as const;
    const tell = (to: number, text: typeof COMMENTED, once: string) =>
      notify(work, { to: [to], enterprise: host.enterprise, about, type: 'COMMENT', text, once });
    const [author, answered] = [host.created_by?._id, parent?.created_by?._id];
    if (author && author !== answered) await tell(author, COMMENTED, `comment:${host._id}`);
    // Someone who has left the audience hears no more of the post.
    if (answered && [author, ...(await activeMemberIds(work, host.groups.map(groupIdOf)))].includes(answered))
      await tell(answered, REPLIED, `reply:${parent!._id}`);
  },
  // The replies are gone with it.
  removed: (work, { _id }, id) => withdraw(work, { page: 'POST', id, once: `reply:${_id}` }),
};
