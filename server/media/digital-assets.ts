import { digitalAsset } from '../../domain/media/digital-asset.ts';
import { page } from '../engine/pages/page.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../admin/tenants/demo-enterprises.ts';
import { keepScene, storyOf, type Scene } from '../admin/tenants/scenes.ts';

type FirstPicture = readonly [title: string, scene: Scene];

const SCHOOL: readonly FirstPicture[] = [
  ['The goal that won the cup', 'match'],
  ['Sports day on the new track', 'track'],
  ['Last year’s summer fair', 'fair'],
  ['The reading room', 'books'],
];
const COMPANY: readonly FirstPicture[] = [
  ['Loading below crane 2', 'quay'],
  ['Gears from our own workshop', 'workshop'],
  ['The summer party', 'fair'],
];
const OFFICE: readonly FirstPicture[] = [
  ['The app on a phone', 'phone'],
  ['People in all enterprises', 'people'],
];

export default [
  collection(digitalAsset, {
    sort: 'publish_datetime$-1',
    // What is not published yet is seen by those who made it.
    visible: ({ caller }) => ({
      any: [
        { path: 'is_published', is: true },
        { path: 'created_by._id', is: caller.profileId },
      ],
    }),
  }),
  page('DIGITAL_ASEETS', {
    names: { en: 'Media library', hd: 'मीडिया लाइब्रेरी', sp: 'Mediateca' },
    application: 'MEDIA',
    tables: ['digitalassets'],
    access: { guest: ['VIEW'] },
  }),
  seed('media library', 32, async ({ work, addAll, enterprise, lookup, daysFromNow }) => {
    for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
      const pictures = storyOf(demo, { school: SCHOOL, company: COMPANY, platform: OFFICE }).map(
        async ([title, scene], i) => {
          const { folder, file } = await keepScene(work, digitalAsset, demo, scene);
          return {
            enterprise: enterprise(demo.id),
            title,
            digital_asset_type: lookup('DIGITAL_ASSET_TYPES', 'IMAGE'),
            digital_asset_details: { file_path: folder, file_name: file, preview_file_name: file, description: title },
            is_published: true,
            publish_datetime: daysFromNow(-10 - i, 9),
          };
        },
      );
      await addAll(digitalAsset, await Promise.all(pictures));
    }
  }),
];
