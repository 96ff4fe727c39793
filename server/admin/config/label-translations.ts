import { labelTranslation } from '../../../domain/admin/config/label-translation.ts';
import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { collection } from '../../engine/records/collection.ts';
import { page } from '../../engine/pages/page.ts';
import { seed } from '../../engine/seeds/seed.ts';

const FIRST_LABELS: readonly [key: string, group: string, en: string, hd: string, sp: string, te: string][] = [
  ['MEMBER_SINCE', 'LIST_LABELS', 'Member since', 'सदस्य बने', 'Miembro desde', 'సభ్యత్వం మొదలైంది'],
  ['JERSEY_NUMBER', 'LIST_LABELS', 'Jersey number', 'जर्सी संख्या', 'Dorsal', 'జెర్సీ నంబర్'],
  ['HOME_GROUND', 'FORM_LABELS', 'Home ground', 'घरेलू मैदान', 'Campo propio', 'సొంత మైదానం'],
  ['JOIN_NOW', 'BUTTONS', 'Join now', 'अभी जुड़ें', 'Únete ahora', 'ఇప్పుడే చేరండి'],
];

export default [
  collection(labelTranslation, {
    scope: 'shared',
    access: { pick: 'members' },
    sort: 'label_key$1',
    pick: { fields: ['label_key', 'label_group'] },
    present: ({ records: labels }) => {
      for (const label of labels) Object.assign(label, { languageTranslationObj: label.language_translations ?? [] });
    },
  }),
  page('LANGUAGE_TRANSLATIONS', {
    names: { en: 'Label translations', hd: 'लेबल अनुवाद', sp: 'Traducciones de etiquetas', te: 'లేబుల్ అనువాదాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'admin/languagetranslations',
    tables: ['languagetranslations'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS', 'STATS'] },
    places: [{ menu: 'SETTINGS', icon: 'language', order: 30 }],
  }),
  seed('labels', 30, async ({ addAll, lookup, enterprise }) => {
    await addAll(
      labelTranslation,
      FIRST_LABELS.map(([label_key, group, en, hd, sp, te]) => ({
        enterprise: enterprise(0),
        label_key,
        label_group: lookup('LABEL_GROUPS', group),
        label_key_display_name: en,
        language_translations: translationsOf({ hd, sp, te }, 'label_key_display_name'),
      })),
    );
  }),
];
