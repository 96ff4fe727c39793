import type { CommentKind, PostComment } from '../../../../domain/social/posts/comments/comment.ts';
import { addFilePasses } from '../../../engine/files/file-passes.ts';
import { isGuest } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { forGuests, postPeople } from '../post-replies.ts';

const NESTED_REPLIES = 3;
/** Bounds the one read that serves all rows of a page. */
const MOST_REPLIES = 200;

/** Adds the authors as they are now, the caller's likes and, in lists, each comment's latest replies. */
export async function completeComments(kind: CommentKind, rows: PostComment[], work: Work, isList: boolean) {
  const answered = isList ? rows.filter((row) => row.count_replies > 0) : [];
  const theirs = [
    { path: 'enterprise.enterprise_id', is: rows[0]?.enterprise.enterprise_id ?? 0 },
    { path: 'parent_comment_id', is: answered.map((row) => row._id) },
  ];
  const latest = answered.length
    ? await work.records.find(kind.core, { all: theirs }, { sort: '_id$-1', limit: MOST_REPLIES })
    : [];
  for (const row of answered)
    row.replyComment = latest
      .filter((reply) => reply.parent_comment_id === row._id)
      .slice(0, NESTED_REPLIES)
      .reverse();
  const nested = answered.flatMap((row) => row.replyComment!);
  for (const reply of nested) addFilePasses(work.server.collection(kind.path)!, reply, work);

  const all = [...rows, ...nested];
  const people = await postPeople(
    work,
    all.map((row) => row.created_by?._id),
  );
  for (const row of all) {
    const author = people.get(row.created_by?._id ?? 0) ?? row.created_by;
    row.created_by = row.updated_by = isGuest(work.caller) ? forGuests(author) : author;
    row.isCommentLiked = row.commentLikes?.some(({ user_profile_id }) => user_profile_id === work.caller.profileId);
    // Guests see how many there are.
    if (isGuest(work.caller)) row.commentLikes = row.commentLikes?.map(() => ({ user_profile_id: 0 }));
    row.comment_file_path = row[kind.folder];
    row.comment_file_name = row[kind.file];
  }
}
