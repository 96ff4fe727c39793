import { digitalAsset } from '../../../media/digital-asset.ts';
import { image, number, text } from '../../../records/fields.ts';
import { core, type AnyCore, type RecordCore } from '../../../records/record-core.ts';
import type { TenantRecord } from '../../../records/references.ts';
import { post } from '../post.ts';

/** A comment, or a reply to one, on a post or on a media item. The two name their text and picture differently. */
export interface PostComment extends TenantRecord {
  post_id?: number;
  post_comment?: string;
  post_comment_file_path?: string;
  post_comment_file_name?: string;
  digital_asset_id?: number;
  digital_asset_comment?: string;
  /** Replies of the server name the picture of a post's comment here too. */
  comment_file_path?: string;
  comment_file_name?: string;
  parent_comment_id?: number;
  count_replies: number;
  commentLikes: { user_profile_id: number }[];
  edited?: boolean;
  /** When it was written or last edited. */
  updatedTime: string;
  offline_comment_id?: string;
  isCommentLiked?: boolean;
  /** The latest replies, oldest first. */
  replyComment?: PostComment[];
}

export interface CommentLikeRequest {
  enterprise: { enterprise_id: number };
  post_id?: number;
  post_comment_id?: number;
  digital_asset_id?: number;
  digital_asset_comment_id?: number;
  like: boolean;
}

export const LONGEST_COMMENT = 2000;
export const COMMENT_IMAGE = 'commentImage';

const onPost = {
  path: 'postcomments',
  host: post,
  hostId: 'post_id',
  commentId: 'post_comment_id',
  text: 'post_comment',
  folder: 'post_comment_file_path',
  file: 'post_comment_file_name',
  originalFile: 'original_post_comment_file_name',
  edited: 'postCommentsObj',
} as const;

const onMediaItem = {
  path: 'digitalassetcomments',
  host: digitalAsset,
  hostId: 'digital_asset_id',
  commentId: 'digital_asset_comment_id',
  text: 'digital_asset_comment',
  folder: 'comment_file_path',
  file: 'comment_file_name',
  originalFile: 'original_comment_file_name',
  edited: 'digitalAssetCommentsObj',
} as const;

type Names = typeof onPost | typeof onMediaItem;
export type CommentKind = Names & { readonly core: RecordCore<PostComment> };

function commentKind(names: Names): CommentKind {
  const comment: RecordCore<PostComment> = core<PostComment>({
    path: names.path,
    display: names.text,
    json: 'commentData',
    fields: {
      // Plain numbers instead of references, which would keep a commented record from being deleted.
      [names.hostId]: number({ required: true }),
      parent_comment_id: number(),
      [names.text]: text({ max: LONGEST_COMMENT }),
      [names.folder]: image(COMMENT_IMAGE, names.file),
      offline_comment_id: text({ max: 80 }),
    },
    rules: [
      // A picture that has just been chosen stands in for its folder.
      (one) =>
        one[names.text]?.trim() || one[names.folder] ? undefined : { text: 'COMMENTS.EMPTY', field: names.text },
    ],
    indexed: [names.hostId, 'parent_comment_id'],
    counters: [
      {
        get on(): AnyCore {
          return comment;
        },
        by: 'parent_comment_id',
        count: { count_replies: () => true },
      },
      { on: names.host, by: names.hostId, count: { count_comments: () => true } },
    ],
  });
  return { ...names, core: comment };
}

/** By the page of the commented record. */
export const commentKinds = { POST: commentKind(onPost), DIGITAL_ASEETS: commentKind(onMediaItem) } as const;
export type CommentObjectType = keyof typeof commentKinds;
