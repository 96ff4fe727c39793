import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import {
  contentIn,
  customScreenContent,
  staticContentOf,
} from '../../../domain/admin/tenants/custom-screen-content.ts';
import { page } from '../../engine/pages/page.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';

export default [
  collection(customScreenContent, {
    beforeWrite(draft, _work, before) {
      // The key is made from the first name and stays when the page is renamed.
      if (before) delete draft.content_page_name;
      else draft.content_page_name ||= draft.content_page_display_name?.replaceAll(' ', '_').toUpperCase();
    },
  }),
  publication('custom_screen_static_content', {
    from: ['customscreenstaticcontent'],
    async files(work, enterpriseId) {
      const pages = await work.records.find(customScreenContent, {
        all: [
          { path: 'enterprise.enterprise_id', is: enterpriseId },
          { path: 'is_enabled', is: true },
        ],
      });
      return {
        'custom_screen_static_content/staticcontent.json': pages.map(staticContentOf),
        ...Object.fromEntries(
          LANGUAGES.map(({ language_code }) => [
            `custom_screen_static_content/${language_code}.json`,
            pages.map((record) => {
              const { created_by, updated_by, ...content } = contentIn(record, language_code);
              return content;
            }),
          ]),
        ),
      };
    },
  }),
  page('CUSTOM_SCREEN_STATIC_CONTENT', {
    names: { en: 'Custom screens', hd: 'कस्टम स्क्रीन', sp: 'Pantallas propias' },
    application: 'CORE_FEATURES_MANAGER',
    tables: ['customscreenstaticcontent'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
  }),
];
