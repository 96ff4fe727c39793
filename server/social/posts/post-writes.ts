import { configOption } from '../../../domain/admin/config/config-option.ts';
import { sentKindOf } from '../../../domain/media/media-kind.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { groupIdOf, isLive, post, type Post } from '../../../domain/social/posts/post.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { notAllowed, notFound, notValid } from '../../engine/http/refusal.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { checkedAudience, checkedTags } from './post-audience.ts';

const CHANGEABLE = /^(post_(text|type|file_(path|name|label|ratio)|poster_(path|name))|groups|tagged_users)$/;
const ONLY_AT_FIRST = /^(enterprise|parent_post_id|is_published|offline_post_id)$/;

async function isSharingOn(work: Work, enterpriseId: number): Promise<boolean> {
  const settings = await work.records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: 'generalSettings' },
    ],
  });
  return valueAt(settings, 'configoption_json.generalConfigOptions.share_post') === true;
}

/** Sharing a share passes on the post behind it. */
async function sharedIdOf(sent: unknown, enterpriseId: number, work: Work): Promise<number> {
  const id = Number(sent);
  if (!Number.isSafeInteger(id)) throw notValid('parent_post_id');
  const mayShare = await work.server.rights.can(work.caller, 'POST', 'SHARE', enterpriseId);
  if (!mayShare || !(await isSharingOn(work, enterpriseId))) throw notAllowed();
  const seen = (await findReadable(work.server.collection(post.path)!, id, work)) as Post;
  const shared = await work.records.hold(post, seen.parent_post_id || id);
  if (!shared || !isLive(shared)) throw notFound();
  return shared._id;
}

/** What its readers see of a post. */
const contentOf = ({ post_text, post_file_path, post_file_name, groups, tagged_users }: Post) => [
  post_text,
  [post_file_path, post_file_name].map((place) => place || ''),
  groups.map(groupIdOf),
  tagged_users.map(({ user_profile_id }) => user_profile_id),
];

/** Checks and completes a new or changed post. */
export async function preparePost({ draft, work, before }: BeforeWrite<Post>): Promise<void> {
  // The app shows further fields of a post, such as its local picture; none of them may be stored.
  for (const field of Object.keys(draft))
    if (!CHANGEABLE.test(field) && (before || !ONLY_AT_FIRST.test(field))) delete draft[field as keyof Post];
  const now = work.now.toISOString();
  if (!before) {
    const { parent_post_id, enterprise, is_published } = draft;
    draft.parent_post_id = parent_post_id ? await sharedIdOf(parent_post_id, enterprise!.enterprise_id, work) : '';
    if (is_published) draft.publish_datetime = now;
  }
  if (!before?.is_published) draft.updatedTime = now;

  const whole = { ...before, ...draft };
  draft.post_text = (whole.post_text ?? '').trim();
  const kind = whole.post_file_name ? sentKindOf(whole.post_file_name, whole.post_type?.lookup_name) : 'TEXT';
  draft.post_type = await lookupRef(work, 'DOCUMENT_TYPES', kind);
  draft.groups = await checkedAudience(work, whole.groups || [], before?.groups);
  draft.tagged_users = await checkedTags(work, whole.tagged_users || [], draft.groups, before?.tagged_users);
  if (before?.is_published && !isSame(contentOf({ ...before, ...draft }), contentOf(before)))
    Object.assign(draft, { edited: true, edited_at: now });
}
