import { lookup, number } from '../../../../domain/records/fields.ts';
import type { LookupRef, PersonRef } from '../../../../domain/records/references.ts';
import { isBy } from '../../../../domain/social/posts/comments/comment-rules.ts';
import { post, type Post } from '../../../../domain/social/posts/post.ts';
import { flaggedPost, type FlaggedPost } from '../../../../domain/social/posts/reports/flagged-post.ts';
import { lookupRef } from '../../../admin/config/lookup-ref.ts';
import { notAllowed } from '../../../engine/http/refusal.ts';
import { collection, action } from '../../../engine/records/collection.ts';
import { present } from '../../../engine/records/present-records.ts';
import { findReadable } from '../../../engine/records/read-records.ts';
import { holdByKey } from '../../../engine/records/upsert.ts';
import type { Work } from '../../../engine/work.ts';
import { withdraw } from '../../../notifications/index.ts';
import { setPostBlocked } from '../post-blocking.ts';
import { posts } from '../posts.ts';
import { chosenCode } from './chosen-code.ts';
import { tellOfPostReport } from './report-notices.ts';

const allPosts = posts;

/** Adds a report to its post's record. A person counts once, and a new one reopens a dismissed case. */
export async function addPostReport(work: Work, reported: Post, by: PersonRef, reason: LookupRef, time = work.now) {
  const { _id, enterprise, groups, post_type, created_by: owner } = reported;
  const about: FlaggedPost['post'] = {
    post_id: _id,
    group: { group_name: groups.map(({ group_name }) => group_name).join(', ') },
    post_type,
    post_owner: { ...owner!, user_profile_id: owner!._id },
  };
  const known = await holdByKey(work, flaggedPost, ['post.post_id'], { post: about }, enterprise.enterprise_id);
  const others = known?.postReports.filter(({ post_flagged_by }) => post_flagged_by.user_profile_id !== by._id) ?? [];
  const createdAt = time.toISOString();
  const post_flagged_by = { user_profile_id: by._id, f_name: by.f_name, l_name: by.l_name };
  const reopens = known?.post_flag_status.lookup_name === 'DISMISSED' && others.length === known.postReports.length;
  const record = {
    post: about,
    post_flag_status: known && !reopens ? known.post_flag_status : await lookupRef(work, 'FLAG_STATUSES', 'REPORTED'),
    postReports: [...others, { post_flagged_by, post_flag_reason: reason, createdAt }],
    updated_by: by,
  };
  return known
    ? work.records.update(flaggedPost, known._id, record)
    : work.records.insert(flaggedPost, { ...record, enterprise, created_by: by, createdAt });
}

/** Earlier reports are about what the post said before. */
function editedSince({ postReports }: FlaggedPost, read: readonly (Post | undefined)[]): string | undefined {
  const edited = read
    .flatMap((one) => one?.edited_at ?? [])
    .sort()
    .at(-1);
  return edited && postReports.some(({ createdAt }) => createdAt < edited) ? edited : undefined;
}

export default collection<FlaggedPost & { status?: unknown }>(flaggedPost, {
  access: { create: 'nobody', remove: 'nobody' },
  sort: 'updatedAt$-1',
  // Nobody judges their own posts, or learns who has reported them.
  visible: ({ work: { caller } }) => ({ not: { path: 'post.post_owner.user_profile_id', is: caller.ownProfileIds } }),
  // A change is the status and nothing else; the post is the stored record's, whatever the body says.
  async beforeWrite({ draft, work }) {
    const status = await chosenCode(work, 'FLAG_STATUSES', draft, 'status');
    for (const field of Object.keys(draft) as (keyof FlaggedPost)[]) delete draft[field];
    draft.post_flag_status = status;
  },
  async afterWrite({ record, work }) {
    const { lookup_name: status } = record.post_flag_status;
    if (status !== 'REPORTED') await withdraw(work, { page: 'FLAGGED_POSTS', id: record._id });
    await setPostBlocked(work, record.post.post_id as number, status === 'BLOCKED');
  },
  async otherRemoved({ record: { _id }, core, work }) {
    const known = core.path === post.path && (await work.records.first(flaggedPost, { path: 'post.post_id', is: _id }));
    if (!known) return;
    await withdraw(work, { page: 'FLAGGED_POSTS', id: known._id });
    await work.records.remove(flaggedPost, known._id);
  },
  async present({ records: rows, work }) {
    const stored = await work.records.find(post, { path: '_id', is: rows.map((row) => row.post.post_id as number) });
    const shared = await work.records.find(post, {
      path: '_id',
      is: stored.flatMap(({ parent_post_id }) => parent_post_id || []),
    });
    for (const row of rows) {
      const own = stored.find(({ _id }) => _id === row.post.post_id);
      const behind = shared.find(({ _id }) => _id === own?.parent_post_id);
      row.edited_since = editedSince(row, [own, behind]);
    }
    const shown = await present(allPosts, stored, work, work.caller.enterprise);
    for (const row of rows)
      row.post = { ...row.post, post_id: shown.find(({ _id }) => _id === row.post.post_id) ?? row.post.post_id };
  },
  actions: {
    report: action({
      openTo: 'external',
      takes: {
        post_id: number({ required: true }),
        post_flag_reason: lookup('REASONS_REPORT_POST', { required: true }),
      },
      async run({ work, values }) {
        const reported = (await findReadable(allPosts, values.post_id!, work)) as Post;
        if (isBy(reported, work.caller.profileId)) throw notAllowed('The post is the reporter’s own');
        const waits = { path: 'post_flag_status.lookup_name', is: 'REPORTED' };
        const isKnown = await work.records.first(flaggedPost, {
          all: [{ path: 'post.post_id', is: reported._id }, waits],
        });
        const report = await addPostReport(work, reported, work.caller.person, values.post_flag_reason!);
        if (!isKnown && report.post_flag_status.lookup_name === 'REPORTED')
          await tellOfPostReport(work, report, report.post.post_owner);
        return { reported: true };
      },
    }),
  },
});
