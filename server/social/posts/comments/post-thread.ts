/*
 * Supplies what posts add to the common handling of comments: who may read and write them, and
 * which notices go out. When a comment is created, the author of the post and the author of the
 * comment replied to are told; when it is removed, the same notices are renamed after an earlier
 * writer or withdrawn. Both sides must build the once keys alike, from the post's id for comments
 * and the parent comment's id for replies, or a notice would not be found again.
 */
import type { StoredRecord, TenantRecord } from '../../../../domain/records/references.ts';
import { isBy } from '../../../../domain/social/posts/comments/comment-rules.ts';
import { commentKinds, type PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import type { CommentAction } from '../../../../domain/social/posts/post-news.ts';
import { groupIdOf, isLive, nameOfPost, post, type Post } from '../../../../domain/social/posts/post.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { nameAnew, notify, withdraw, type Notice } from '../../../notifications/index.ts';
import { activeMemberIds, groupIdsOf } from '../../groups/memberships.ts';
import { leftBy } from '../post-audience.ts';
import { announceComments } from '../post-rooms.ts';

const { core } = commentKinds.POST;

/** The record that is commented on. */
export interface Host extends TenantRecord {
  is_published: boolean;
  /**
   * Read as 0 where it is absent.
   */
  count_comments?: number;
}

/** What a kind of record adds to its comments. */
export interface ThreadRules {
  /** Both are asked of someone who may read the record. */
  mayRead?(work: Work, hostId: number): Promise<boolean>;
  /**
   * Asked for new comments only, once the host has proved to be published.
   */
  mayComment?(work: Work, host: Host): Promise<boolean>;
  /**
   * The action is empty for an edit or a like.
   */
  changed?(work: Work, hostId: number, action: CommentAction): Promise<void>;
  /**
   * Called after changed; parent is absent for a top-level comment.
   */
  created?(work: Work, comment: PostComment, host: Host, parent?: PostComment): Promise<void>;
  removed?(work: Work, comment: PostComment, hostId: number): Promise<void>;
}

/**
 * REPLIED needs the same languages, because created passes either of them through a parameter of
 * this type.
 */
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

/** A notice names who wrote last. When that comment is deleted, it names who wrote before, or goes. */
async function nameLast(
  work: Work,
  id: number,
  once: string,
  among: Condition,
  text: Notice['text'],
  told?: StoredRecord,
): Promise<void> {
  // The receiver's own comments don't count, so a notice never names its receiver as the writer.
  // Without a known receiver, 0 takes the place of the id.
  const byOthers = { not: { path: 'created_by._id', is: told?.created_by?._id ?? 0 } };
  // Sorted by id downwards, so the first hit is the newest comment.
  const last = await work.records.first(core, { all: [among, byOthers] }, '_id$-1');
  const about = { page: 'POST', id, once } as const;
  // If Ana and then Ben commented and Ben's comment goes, the notice names Ana again. If hers goes
  // too, it is withdrawn.
  await (last?.created_by ? nameAnew(work, about, last.created_by, text) : withdraw(work, about));
}

/**
 * An undefined authorId falls back to the caller as well. For created this makes no difference, as
 * a post without an author yields none either way.
 */
const hasLeft = async (work: Work, one: Post, authorId = work.caller.profileId) =>
  (await leftBy(work, authorId, [one])).size > 0;

export const postThread: ThreadRules = {
  // A post that no longer exists bars nobody.
  async mayRead(work, id) {
    const host = await work.records.get(post, id);
    return !host || !(await hasLeft(work, host));
  },
  // Moderators read posts to groups that they are not in.
  async mayComment(work, host: Post) {
    // The order decides: a post that isn't live is closed even to the platform, and an author is
    // judged before the group check and so needs no membership.
    if (!isLive(host)) return false;
    if (isPlatform(work.caller)) return true;
    if (isBy(host, work.caller.profileId)) return !(await hasLeft(work, host));
    const mine = await groupIdsOf(work);
    return host.groups.some((entry) => mine.includes(groupIdOf(entry)));
  },
  changed: announceComments,
  async created(work, _comment, host: Post, parent) {
    const about = { page: 'POST', id: host._id, name: nameOfPost(host) } as const;
    const tell = (to: number, text: typeof COMMENTED, once: string) =>
      notify(work, { to: [to], enterprise: host.enterprise, about, type: 'COMMENT', text, once });
    // Someone who has left the audience hears no more of the post.
    const author = (await hasLeft(work, host, host.created_by?._id)) ? undefined : host.created_by?._id;
    const answered = parent?.created_by?._id;
    // An author whose own comment is answered gets the reply notice alone, not both.
    if (author && author !== answered) await tell(author, COMMENTED, `comment:${host._id}`);
    // The one answered must still be an active member of one of the post's groups, or be its
    // author and not have left.
    if (answered && [author, ...(await activeMemberIds(work, host.groups.map(groupIdOf)))].includes(answered))
      await tell(answered, REPLIED, `reply:${parent!._id}`);
  },
  // Relies on the comment being gone from the records already; otherwise nameLast could pick the
  // very comment that was removed.
  async removed(work, { _id, parent_comment_id: parentId }, id) {
    // The replies are gone with it.
    await withdraw(work, { page: 'POST', id, once: `reply:${_id}` });
    const host = await work.records.get(post, id);
    // Its author hears of replies to their own comments as such.
    const own = await work.records.find(core, {
      all: [
        { path: 'post_id', is: id },
        { path: 'created_by._id', is: host?.created_by?._id ?? 0 },
      ],
    });
    // Mirrors created, where an answer to the author's own comment raises a reply notice and no
    // comment notice. Such answers must not be named in the latter here.
    const answersOwn = { path: 'parent_comment_id', is: own.map((one) => one._id) };
    const among = { all: [{ path: 'post_id', is: id }, { not: answersOwn }] };
    await nameLast(work, id, `comment:${id}`, among, COMMENTED, host);
    // A top-level comment answered nobody, so there is no reply notice to rename.
    if (!parentId) return;
    const parent = await work.records.get(core, parentId);
    await nameLast(work, id, `reply:${parentId}`, { path: 'parent_comment_id', is: parentId }, REPLIED, parent);
  },
};
