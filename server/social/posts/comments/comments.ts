/*
 * Builds one collection of comments for each kind of record that can be commented on, posts and
 * digital assets, out of the same function. A write goes through beforeWrite, which settles the
 * host, the place in the thread and the edit state of the draft, and then through afterWrite,
 * which passes the news on. Removal cascades: a comment takes its replies along, and a removed
 * host its whole thread, with their files. What differs between the kinds comes in through
 * ThreadRules, where a missing rule counts as permission or as nothing to do.
 */
import { writableNames } from '../../../../domain/records/declared-names.ts';
import { flag, passedOn } from '../../../../domain/records/fields.ts';
import {
  countsAsEdited,
  isBy,
  mayDeleteComment,
  withLike,
} from '../../../../domain/social/posts/comments/comment-rules.ts';
import { commentKinds, type CommentKind, type PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { given, missing, notAllowed, notFound, notValid } from '../../../engine/http/refusal.ts';
import { collection, type Collection, type Draft, action } from '../../../engine/records/collection.ts';
import { nothing, type Condition } from '../../../engine/records/conditions.ts';
import { changesAnything } from '../../../engine/records/is-same.ts';
import { findReadable, listRecords } from '../../../engine/records/read-records.ts';
import { changeRecord } from '../../../engine/records/write-records.ts';
import { dropFiles } from '../../../engine/records/uploads.ts';
import { isGuest } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { completeComments } from './comment-rows.ts';
import { postThread, type Host, type ThreadRules } from './post-thread.ts';

/**
 * A top-level comment is stored without a parent id, so an id from 0 up marks a reply. The replies
 * filter negates this for 'false'.
 */
const isReply: Condition = { path: 'parent_comment_id', from: '0' };

/** The comments on one kind of record. */
function commentsOf(kind: CommentKind, rules: ThreadRules = {}): Collection<PostComment> {
  // hostId is the name of the field that holds the host's id, not an id itself, hence
  // comment[hostId] throughout.
  const { core, hostId } = kind;
  const hostOf = (work: Work, comment: Draft<PostComment>) =>
    work.records.get<Host>(kind.host as never, comment[hostId]!);
  const parentOf = async (work: Work, { parent_comment_id }: Draft<PostComment>) =>
    parent_comment_id ? work.records.get(core, parent_comment_id) : undefined;

  // Checks where a new comment may go and overwrites the fields that its sender has no say in. It
  // runs for new comments only; a change gets its place back from the stored record instead.
  async function place(draft: Draft<PostComment>, work: Work): Promise<void> {
    // No parent id passes as 0, but a missing host id is refused, because undefined is no safe
    // integer.
    if (!Number.isSafeInteger(draft[hostId]) || !Number.isSafeInteger(draft.parent_comment_id || 0))
      throw notValid(hostId);
    // The locks keep both from being deleted meanwhile, and are taken in the order of the counters.
    const parent = draft.parent_comment_id ? await work.records.hold(core, draft.parent_comment_id) : undefined;
    await work.records.hold(kind.host as never, draft[hostId]!);
    // The host is fetched through its own collection and for this caller, unlike in hostOf, which
    // reads the records directly.
    const host = (await findReadable(work.server.collection(kind.host.path)!, draft[hostId]!, work)) as Host;
    // A reply must stay on its parent's host: an answer on host 7 that names a comment of host 8
    // is not found. A parent that is gone ends the same way.
    if (draft.parent_comment_id && parent?.[hostId] !== host._id) throw notFound();
    if (!host.is_published || (await rules.mayComment?.(work, host)) === false) throw notAllowed();
    // With comment 5 and its reply 8, an answer to 8 gets parent 5, and so does an answer to 5
    // itself. Counter and likes start empty whatever the draft says.
    Object.assign(draft, {
      enterprise: host.enterprise,
      // Threads have two levels: an answer to a reply joins that reply's comment.
      parent_comment_id: parent?.parent_comment_id ?? parent?._id,
      count_replies: 0,
      commentLikes: [],
    });
  }

  // Removes what matches the condition within one enterprise, then drops the files of each removed
  // comment.
  async function removeAll(work: Work, { enterprise }: Pick<Host, 'enterprise'>, below: Condition): Promise<void> {
    const there = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
    for (const comment of await work.records.removeAll(core, { all: [there, below] })) dropFiles(core, comment, work);
  }

  const comments: Collection<PostComment> = collection(core, {
    inside: { collection: kind.host.path, by: hostId },
    access: {
      read: 'guests',
      create: 'external',
      change: 'own',
      remove: async ({ work, record: comment }) =>
        mayDeleteComment(work.caller.profileId, comment!, await hostOf(work, comment!), await parentOf(work, comment!)),
      fields: [hostId, 'parent_comment_id', kind.text, kind.folder],
    },
    // The host id comes from the record at hand, or else from the query. Only an explicit false
    // from mayRead hides the comments.
    async visible({ work, query, record }) {
      const id = Number((record as PostComment | undefined)?.[hostId] ?? query?.[hostId]);
      return !Number.isSafeInteger(id) || (await rules.mayRead?.(work, id)) !== false ? undefined : nothing;
    },
    // Guests are shown the first names alone of those who comment.
    hidden: ({ work, record }) => (!record && isGuest(work.caller) ? ['created_by', 'updated_by', 'commentLikes'] : []),
    filters: { replies: ({ value }) => (value === 'false' ? { not: isReply } : isReply) },
    // Runs for new and changed comments; before is there only for a change. Fields that start with
    // offline_ are dropped, except that a new comment keeps its offline_comment_id.
    async beforeWrite({ draft, work, before }) {
      for (const name of Object.keys(draft))
        if (name.startsWith('offline_') && (before || name !== 'offline_comment_id')) delete draft[name as '_id'];
      // A change can't move a comment to another host or parent.
      if (before) {
        Object.assign(draft, { [hostId]: before[hostId], parent_comment_id: before.parent_comment_id });
      } else await place(draft, work);
      // A change that leaves out the text falls back on the stored one. "  Hi " becomes "Hi", and
      // no text at all becomes an empty string.
      draft[kind.text] = { ...before, ...draft }[kind.text]?.trim() ?? '';
      // Once set, edited stays set. The comparison comes after the trimming, so that added spaces
      // at the ends are no edit, and before the new updatedTime, which would differ from the
      // stored one.
      if (before) draft.edited = before.edited || (countsAsEdited(before, work.now) && changesAnything(draft, before));
      draft.updatedTime = work.now.toISOString();
    },
    async afterWrite({ record: comment, work, before }) {
      await rules.changed?.(work, comment[hostId]!, before ? '' : 'CREATE');
      if (!before) await rules.created?.(work, comment, (await hostOf(work, comment))!, await parentOf(work, comment));
    },
    // One pass is enough, as replies have no replies of their own.
    beforeRemove: ({ record: comment, work }) =>
      removeAll(work, comment, { path: 'parent_comment_id', is: comment._id }),
    // Handles two cases: a removed host clears its thread, replies included, since they carry the
    // host id too. A removed comment of this kind is passed to the rules, removed first and
    // changed after it.
    async otherRemoved({ record, core: { path }, work }) {
      if (path === kind.host.path) await removeAll(work, record as Host, { path: hostId, is: record._id });
      if (path !== core.path) return;
      const removed = record as PostComment;
      await rules.removed?.(work, removed, removed[hostId]!);
      await rules.changed?.(work, removed[hostId]!, 'DELETE');
    },
    present: ({ records: rows, work, request }) => completeComments(kind, rows, work, request !== undefined),
    actions: {
      edit: action({
        openTo: 'own',
        takes: passedOn([...writableNames(core), 'removed_files']),
        run: async ({ work, id, values, files }) => ({
          [kind.edited]: await changeRecord(comments, id!, values, files, work),
        }),
      }),
      like: action({
        openTo: 'external',
        takes: { like: flag() },
        async run({ work, record, values: { like } }) {
          const me = work.caller.profileId;
          const liked = given(record);
          if (isBy(liked, me)) throw notAllowed('Nobody likes their own comment');
          const { commentLikes, isCommentLiked } = withLike(liked, me, like);
          // Writes the likes alone and goes straight to the records, so this action sets neither
          // edited nor updatedTime.
          await work.records.updateQuietly(core, liked._id, { commentLikes });
          await rules.changed?.(work, liked[hostId]!, '');
          return { commentLikes, isCommentLiked };
        },
      }),
    },
    reads: {
      // A list, with the total of comments and replies as it is at that moment, and whether the comment replied to is gone.
      thread: {
        openTo: 'guests',
        async run({ work, query }) {
          if (!query[hostId]) throw missing(hostId);
          const list = await listRecords(comments, query, work);
          const parentId = Number(query['parent_comment_id']);
          // Without a parent id in the query, Number gives NaN and isGone is false. With 12, it is
          // true once comment 12 is no longer stored.
          const isGone = Number.isSafeInteger(parentId) && !(await work.records.get(core, parentId));
          // hostOf reads nothing but the host id, so a draft with that one field will do.
          const host = await hostOf(work, { [hostId]: Number(query[hostId]) });
          return { ...list, commentsCount: host?.count_comments ?? 0, isGone };
        },
      },
    },
  });
  return comments;
}

/**
 * Digital assets come without rules, so no notices or room news start from their comments here.
 */
export default [commentsOf(commentKinds.POST, postThread), commentsOf(commentKinds.DIGITAL_ASEETS)];
