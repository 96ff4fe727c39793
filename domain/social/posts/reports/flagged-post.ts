import { lookup, object, unstored } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, NamedPerson, TenantRecord } from '../../../records/references.ts';
import type { Post } from '../post.ts';

export type FlagStatus = 'REPORTED' | 'IN_REVIEW' | 'BLOCKED' | 'DISMISSED';

interface ReportedPost<Id> {
  post_id: Id;
  group?: { group_name: string };
  post_type: LookupRef;
  post_owner: NamedPerson & { user_image_path?: string; user_image_name?: string };
}

/** What the popup sends. The server reads the id and the reason, and takes the rest from the stored post. */
export interface PostFlagReport {
  post_id: number;
  post_flag_reason: LookupRef;
  enterprise: EnterpriseRef;
  post: ReportedPost<number | string>;
}

/** All reports of one post. */
export interface FlaggedPost extends TenantRecord {
  /** Replies carry the post itself in place of its id. */
  post: ReportedPost<number | Post>;
  post_flag_status: LookupRef;
  /** In requests: the status that it gets. */
  status?: LookupRef;
  /** In lists: the owner's name. */
  postOwner?: string;
  /** In replies: when the post, or the one that it shares, was last edited, if somebody had reported it before. */
  edited_since?: string;
  postReports: { post_flagged_by: NamedPerson; post_flag_reason: LookupRef; createdAt: string }[];
}

const inStatus = (status: FlagStatus) => ({ 'post_flag_status.lookup_name': status });

export const flaggedPost = core<FlaggedPost>({
  path: 'flaggedposts',
  display: 'post.post_owner.f_name',
  search: ['post.post_owner.f_name', 'post.post_owner.l_name', 'post.group.group_name'],
  page: 'FLAGGED_POSTS',
  fields: {
    post: object(),
    'post.post_type': lookup('DOCUMENT_TYPES'),
    post_flag_status: lookup('FLAG_STATUSES'),
    status: unstored(),
  },
  indexed: ['post.post_id', 'post_flag_status.lookup_name'],
  tiles: {
    TOTAL_POSTS_FLAGGED: {},
    TOTAL_POSTS_STATUS1_FLAGGED: inStatus('REPORTED'),
    TOTAL_POSTS_STATUS2_FLAGGED: inStatus('IN_REVIEW'),
    TOTAL_POSTS_STATUS3_FLAGGED: inStatus('BLOCKED'),
    TOTAL_POSTS_STATUS4_FLAGGED: inStatus('DISMISSED'),
  },
});
