import { mediaTypesEnum } from '../../../constants/media-types.ts';
import type { PostComment } from './comment.ts';

interface Authored {
  readonly created_by?: { readonly _id: number };
}

const LONGEST_FILE_NAME = 50;
/** A typo that is corrected at once doesn't mark a comment as edited. */
const GRACE_MS = 45_000;

export const isBy = (record: Authored | undefined, me: number): boolean => record?.created_by?._id === me;

/** Besides its author: the author of what is commented on, and below a post the author of the comment replied to. */
export const mayDeleteComment = (me: number, comment: PostComment, host?: Authored, parent?: Authored): boolean =>
  isBy(comment, me) || isBy(host, me) || (comment.post_id !== undefined && isBy(parent, me));

export const countsAsEdited = ({ createdAt }: PostComment, now: Date): boolean =>
  now.getTime() - Date.parse(createdAt) >= GRACE_MS;

/** Idempotent: a person's like counts once. */
export function withLike(comment: PostComment, me: number, like: boolean): PostComment {
  const others = comment.commentLikes.filter(({ user_profile_id }) => user_profile_id !== me);
  return { ...comment, isCommentLiked: like, commentLikes: like ? [...others, { user_profile_id: me }] : others };
}

/** Only whole tags go: an HTML parser would also swallow all that follows "a<b". */
export const withoutTags = (text: string): string => text.replace(/<\/?[a-z][a-z\d]*(\s[^<>]*)?\/?>/gi, '');

export function sizeFigure(bytes: number): string {
  const units = ['B', 'KB', 'MB', 'GB'];
  let [figure, step] = [bytes, 0];
  for (; figure > 900 && step < units.length - 1; step++) figure /= 1024;
  return `${Math.round(figure * 100) / 100} ${units[step]}`;
}

export interface CommentDraft {
  readonly text: string;
  /** A new picture: the name of the chosen file, and the bytes after cropping. */
  readonly picture?: { readonly name: string; readonly size: number };
  readonly keepsPicture?: boolean;
}

export function faultOf({ text, picture, keepsPicture }: CommentDraft): 'empty' | 'size' | 'name' | undefined {
  if (!picture) return text.trim() || keepsPicture ? undefined : 'empty';
  if (picture.size / 1024 > Number(mediaTypesEnum.IMAGEMAXSIZE)) return 'size';
  return picture.name.length > LONGEST_FILE_NAME ? 'name' : undefined;
}
