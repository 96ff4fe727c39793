import type { Actor } from '../../records/actor.ts';
import { lastDays } from '../../records/criteria.ts';
import { file, flag, image, list, lookup, number, text } from '../../records/fields.ts';
import { core, type RecordCore } from '../../records/record-core.ts';
import type { EnterpriseRef, LookupRef, PersonRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { shortened } from '../../records/shortened.ts';

export const LONGEST_POST = 5000;

export type PostKind = 'TEXT' | 'IMAGE' | 'VIDEO' | 'AUDIO' | 'OTHER';

/** A person as a post shows them; the types and sports decide which page their name opens. */
export interface PostPerson extends PersonRef {
  nick_name?: string;
  secondLine?: string;
  user_types?: { user_type_id: number; user_type_name?: string; user_type_display_name?: string }[];
  sports?: { sport_id: number }[];
  /** The reader can't open their profile. */
  is_closed?: boolean;
}

export interface AudienceEntry {
  /** The id as stored and in the reply to a create; the group in lists and single reads. */
  group_id: number | { _id: number; group_name: string };
  group_name: string;
  enterprise: EnterpriseRef;
}

export interface PostTag {
  user_profile_id: number;
  name: string;
  createdAt?: string;
  tagged_user_profile_id?: PostPerson;
  user_image_path?: string;
  user_image_name?: string;
}

/** A text with at most one file. */
export interface PostContent {
  post_text: string;
  post_type: LookupRef;
  post_file_path?: string;
  post_file_name?: string;
  /** What the file was called on the author's device. */
  post_file_label?: string;
  /** Width by height: the card reserves the room before the picture has loaded. */
  post_file_ratio?: number;
  /** The still picture of a film, below the asset base. */
  post_file_thumbnail_path?: string;
  /** The media are archived; the text stays. */
  is_archive?: boolean;
  publish_datetime?: string;
  edited?: boolean;
  /** When it was last edited. */
  edited_at?: string;
}

export interface SharedPost extends PostContent {
  post_id: number;
  /** Absent when the post has been deleted or blocked since. */
  sent_by?: PostPerson;
}

/** What someone publishes to one or more groups. */
export interface Post extends TenantRecord, PostContent {
  created_by?: PostPerson;
  groups: AudienceEntry[];
  tagged_users: PostTag[];
  post_poster_path?: string;
  post_poster_name?: string;
  /** The post that this one shares. */
  parent_post_id?: number | '';
  parent_post?: SharedPost;
  /** A post to groups of a child enterprise has a copy there, which follows it. */
  copy_of?: number;
  /** Drafts are not. */
  is_published: boolean;
  /** By a moderator. */
  is_blocked?: boolean;
  /** The post's place in feeds: the last change of a draft, then its publication. */
  updatedTime: string;
  count_likes: number;
  count_shares: number;
  count_comments: number;
  count_views?: number;
  isliked?: boolean;
  isHidden?: boolean;
  /** In replies: the caller has written it, and left its groups since. */
  is_left?: boolean;
  offline_post_id?: string;
}

/** Someone who has given a post a hi-five, or shared it. */
export interface PostSupporter {
  _id: number;
  created_by: PostPerson;
  liked_at?: string;
  createdAt: string;
}

export const groupIdOf = ({ group_id }: Pick<AudienceEntry, 'group_id'>): number =>
  typeof group_id === 'object' ? group_id._id : group_id;

export const authorIdOf = ({ created_by }: { created_by?: { _id: number } | number }): number | undefined =>
  typeof created_by === 'object' ? created_by._id : created_by;

const isAuthor = (one: Post, { me }: Pick<Actor, 'me'>) => authorIdOf(one) === me;

/** Drafts and blocked posts take neither hi-fives nor comments, and can't be shared. */
export const isLive = (one: Pick<Post, 'is_published' | 'is_blocked'>) => one.is_published && !one.is_blocked;

/** What notifications call a post. */
export function nameOfPost({ post_text }: Pick<Post, 'post_text'>): string {
  const start = shortened(post_text, 60);
  return start === undefined ? post_text : `${start.replace(/\s+\S*$/, '')}…`;
}

const MOST_GROUPS = 50;

/** A post says something, shows something or passes on another one. */
export const isEmptyPost = ({
  post_text,
  post_file_name,
  parent_post_id,
}: Partial<Pick<Post, 'post_text' | 'post_file_name' | 'parent_post_id'>>): boolean =>
  !post_text?.trim() && !post_file_name && !parent_post_id;

export const post: RecordCore<Post> = core<Post>({
  path: 'posts',
  display: 'post_text',
  search: ['post_text', 'created_by.f_name', 'created_by.l_name'],
  page: 'POST',
  json: 'postsData',
  fields: {
    post_text: text({ max: LONGEST_POST }),
    post_type: lookup('DOCUMENT_TYPES'),
    post_file_path: file('postImage', 'post_file_name'),
    post_poster_path: image('postThumbnail', 'post_poster_name'),
    post_file_label: text({ max: 200 }),
    post_file_ratio: number({ min: 0, decimals: true }),
    parent_post_id: number(),
    groups: list({ required: true }),
    tagged_users: list(),
    is_published: flag(),
    is_blocked: flag(),
    offline_post_id: text({ max: 80 }),
  },
  rules: [
    (one) => (isEmptyPost(one) ? { text: 'POSTS.EMPTY', field: 'post_text' } : undefined),
    ({ groups = [] }) => (groups.length > MOST_GROUPS ? { text: NOT_VALID, field: 'groups' } : undefined),
  ],
  actions: {
    EDIT: { right: 'EDIT', who: isAuthor, when: (one) => !one.is_archive && !one.copy_of },
    DELETE: { right: 'DELETE', who: isAuthor },
    publish: { right: 'PUBLISH', who: isAuthor, when: ({ is_published }) => !is_published },
    unarchive: { who: isAuthor, when: ({ is_archive }) => is_archive === true },
    like: { right: 'LIKE', when: (one, actor) => !isAuthor(one, actor) && isLive(one) },
  },
  indexed: [
    'updatedTime',
    'groups.group_id',
    'is_published',
    'is_blocked',
    'publish_datetime',
    'parent_post_id',
    'copy_of',
    'offline_post_id',
  ],
  counters: [
    {
      get on() {
        return post;
      },
      by: 'parent_post_id',
      count: { count_shares: (share) => share.is_published && !share.copy_of },
    },
  ],
  tiles: {
    TOTAL_POSTS: {},
    ...Object.fromEntries(
      [7, 30, 60, 120, 365].map((days) => [`TOTAL_POSTS_IN_LAST_${days}_DAYS`, { publish_datetime: lastDays(days) }]),
    ),
  },
});
