/*
 * Publishes the image and text of each enterprise's splash screen as a JSON file, and gives the
 * demo enterprises their first images. Both parts find the enterprise's option record through
 * splashOf.
 */
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { DEMO_ENTERPRISES } from '../tenants/demo-enterprises.ts';
import { keepScene } from '../tenants/scenes.ts';

const splashOf = ({ records }: Work, enterpriseId: number) =>
  records.first(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: configOptionNamesEnum.splashConfigOptions },
    ],
  });

export default [
  // Read by splash.js, before the app has started.
  publication('splash_screen', {
    from: ['configoptions'],
    async files(work, enterpriseId) {
      // An enterprise without such a record still gets a file, with an empty image and text.
      const {
        configoption_image_path: path,
        configoption_image_name: name,
        description = '',
      } = (await splashOf(work, enterpriseId)) ?? {};
      // The image needs both folder and name; with only one of them the path would lead nowhere,
      // so it stays empty.
      return { 'splash_screen.json': { image: path && name ? `${path}/${name}` : '', text: description } };
    },
  }),
  seed('splash screens', 21, async ({ work }) => {
    for (const demo of DEMO_ENTERPRISES) {
      const { folder, file } = await keepScene(work, configOption, demo, demo.type === 'SCHOOLS' ? 'books' : 'quay');
      // This seed only updates: the option record must exist by now, or the destructuring throws.
      const { _id } = (await splashOf(work, demo.id))!;
      await work.records.update(configOption, _id, { configoption_image_path: folder, configoption_image_name: file });
    }
  }),
];
