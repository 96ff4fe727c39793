/*
 * Describes the list and the view of reported posts for the framework: which fields, columns and
 * actions they have. The view shows the post itself, its owner, its status and the reports on it.
 * The three moderating actions come from one helper, differ in the status they set, and lead back
 * afterwards.
 */
import {
  flaggedPost,
  type FlaggedPost,
  type FlagStatus,
} from '../../../../domain/social/posts/reports/flagged-post.ts';
import type { RecordAction } from '../../../framework/actions/record-action.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { listBlock } from '../../../framework/lists/list-block.ts';
import { nameOf, pictureOf } from '../comments/person-looks.ts';
import { reportsOfPost } from './report-lists.ts';

/**
 * Takes a partial or missing record too, so it can serve as field, cell and title alike.
 */
const ownerOf = (flagged?: Partial<FlaggedPost>) => nameOf(flagged?.post?.post_owner);

/**
 * Builds an action that is offered on the view and needs the EDIT right.
 */
const setStatus = (status: FlagStatus, label: string, icon: string): RecordAction<FlaggedPost> => ({
  only: 'view',
  right: 'EDIT',
  label,
  icon,
  // Hides the action that would change nothing: a post with the status BLOCKED can still be put in
  // review or have its reports dismissed, but not be blocked again.
  when: ({ post_flag_status }) => post_flag_status.lookup_name !== status,
  // Names the post and its enterprise, not the report record, since the status applies to the
  // post.
  send: ({ post, enterprise }) => ({ status, post_id: post.post_id, enterprise_id: enterprise.enterprise_id }),
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
  after: 'back',
  logAs: 'Block',
});

export const flaggedPosts = kind(flaggedPost, {
  title: 'COMMON_PAGE_TITLES.FLAGGED_POSTS',
  base: '/flaggedposts/flaggedposts',
  paths: { list: '/flaggedposts/flaggedposts/list' },
  fields: {
    $post: {
      title: 'MODERATION.REPORTED_POST',
      // Imported when the block is asked for, so the list doesn't load the component that draws
      // posts.
      block: () => import('./flagged-post-content.component.ts').then((file) => file.FlaggedPostContentComponent),
    },
    $owner: shown<FlaggedPost>('REPORTS.POST_OWNER', ({ record }) => ownerOf(record)),
    'post.group.group_name': { label: 'POSTS.POST_AUDIENCE' },
    'post.post_type': { label: 'REPORTS.POST_TYPE' },
    post_flag_status: { label: 'COMMON_FIELDS.STATUS' },
    $reports: listBlock(reportsOfPost, { inputs: { toolbar: false } }),
  },
  actions: {
    VIEW: {},
    BLOCK_POST: setStatus('BLOCKED', 'MODERATION.BLOCK', 'ban'),
    REVIEW_POST: setStatus('IN_REVIEW', 'MODERATION.REVIEW', 'magnifying-glass'),
    DISMISS_REPORTS: setStatus('DISMISSED', 'MODERATION.DISMISS', 'check'),
  },
  list: {
    columns: 'getflaggedPostsData',
    cells: { postOwner: ownerOf, imageName: ownerOf },
    lines: ['postOwner', 'post.post_id.post_text', ['post.group.group_name', 'post.post_type', 'post_flag_status']],
    // The picture is the post owner's, to match the name on the first line of the row.
    picture: ({ post }) => pictureOf(post.post_owner),
    empty: 'MODERATION.NO_POSTS',
    tiles: true,
    track: 'FLAGGEDPOSTS_LIST',
  },
  view: { track: 'FLAGGEDPOSTS_LIST', title: ownerOf },
});
