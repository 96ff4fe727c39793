import { post } from '../../domain/social/post.ts';
import { page } from '../engine/pages/page.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../tenants/demo-enterprises.ts';
import { keepScene, storyOf, type Scene } from '../tenants/scenes.ts';

type FirstPost = readonly [daysAgo: number, text: string, scene?: Scene];

const SCHOOL: readonly FirstPost[] = [
  [9, 'The library now stays open until six. Bring your homework, we keep the lights on.', 'books'],
  [5, 'Lost: one blue water bottle with a duck on it. Found: eleven water bottles without one. Please have a look at the office.'],
  [1, 'What a final! Our under-16s win the valley cup after extra time. Thank you to everybody who came along and sang.', 'trophy'],
];
const COMPANY: readonly FirstPost[] = [
  [8, 'The new gear unit has passed its test. Well done, hall 3!', 'workshop'],
  [4, 'From Monday on, the canteen opens at 11:15. Soup of the week: pea.'],
  [1, 'Crane 2 is back at work after its overhaul, and the first ship is already loading.', 'quay'],
];
const OFFICE: readonly FirstPost[] = [
  [6, 'Administrators can now bring in records from workbooks. Start with a small one and read the report.'],
  [2, 'Lists have got tiles with counts. Tap one to see only what it counts.', 'phone'],
];

export default [
  collection(post, {
    access: { read: 'right' },
    sort: 'publish_datetime$-1',
    // Drafts are seen by their authors only.
    visible: ({ caller }) => ({ any: [{ path: 'is_published', is: true }, { path: 'created_by._id', is: caller.profileId }] }),
    filters: {
      parent_post: (value) => {
        const isShare = { path: 'parent_post_id', from: '0' };
        return value === 'false' ? { not: isShare } : isShare;
      },
    },
  }),
  page('POST', {
    names: { en: 'Posts', hd: 'पोस्ट', sp: 'Publicaciones' },
    application: 'SOCIAL',
    tables: ['posts'],
    access: { guest: ['VIEW'] },
  }),
  seed('posts', 30, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
    for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
      const posts = storyOf(demo, { school: SCHOOL, company: COMPANY, platform: OFFICE }).map(async ([daysAgo, post_text, scene]) => {
        const picture = scene && (await keepScene(work, post.path, demo, scene));
        return {
          enterprise: enterprise(demo.id),
          post_text,
          post_type: lookup('DOCUMENT_TYPES', scene ? 'IMAGE' : 'TEXT'),
          post_file_path: picture?.folder ?? '',
          post_file_name: picture?.file ?? '',
          parent_post_id: '' as const,
          is_published: true,
          publish_datetime: daysFromNow(-daysAgo, 9),
        };
      });
      await addAll(post, await Promise.all(posts));
    }
  }),
];
