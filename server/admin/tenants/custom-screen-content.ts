/*
 * Stores an enterprise's custom screens and publishes the enabled ones as JSON files. Before each
 * write the collection settles the page's key and drops translations that no block uses. The
 * publication then turns the stored pages into one general file and one file per language.
 */
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import {
  contentIn,
  contentPageKey,
  translationsInUse,
  customScreenContent,
  staticContentOf,
} from '../../../domain/admin/tenants/custom-screen-content.ts';
import { page } from '../../engine/pages/page.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';

/**
 * The type is a lookup object, so sorting goes by the name inside it.
 */
export default [
  collection(customScreenContent, {
    sortAs: { content_page_type: 'content_page_type.lookup_name' },
    beforeWrite({ draft, before }) {
      // The key is made from the first name and stays when the page is renamed.
      if (!before) draft.content_page_name = contentPageKey(draft.content_page_display_name!);
      // `in` tells a field that was sent as null from one that was not sent: null counts as no
      // blocks, a missing field means the stored ones.
      const blocks = ('block_details' in draft ? draft.block_details : before?.block_details) || [];
      // Blocks and translations depend on each other, so a change to either checks the
      // translations against the blocks. When a draft drops block 2, the translation for block 2
      // goes too, even if the draft has no translations.
      if ('block_details' in draft || draft.language_translations)
        draft.language_translations = translationsInUse(
          draft.language_translations || before?.language_translations || [],
          blocks,
        );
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
      // Every language gets its file, with an empty list when no page is enabled.
      return {
        'custom_screen_static_content/staticcontent.json': pages.map(staticContentOf),
        ...Object.fromEntries(
          LANGUAGES.map(({ language_code }) => [
            `custom_screen_static_content/${language_code}.json`,
            pages.map((record) => {
              // Takes the people who created and changed the page out of the language files.
              const { created_by, updated_by, ...content } = contentIn(record, language_code);
              return content;
            }),
          ]),
        ),
      };
    },
  }),
  page('CUSTOM_SCREEN_STATIC_CONTENT', {
    names: { en: 'Custom screens', hd: 'कस्टम स्क्रीन', sp: 'Pantallas propias', te: 'కస్టమ్ స్క్రీన్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/customscreenstaticcontent/customscreenstaticcontent',
    tables: ['customscreenstaticcontent'],
    settings: { sync_settings: { is_enabled: true, is_publishable: true } },
    places: [{ menu: 'SETTINGS', icon: 'file-lines', order: 6 }],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
  }),
];
