import { translationsOf } from '../../domain/config/languages.ts';
import { lookupCode } from '../../domain/config/lookup-code.ts';
import { lookupType } from '../../domain/config/lookup-type.ts';
import { seed } from '../engine/seeds/seed.ts';
import { FIRST_LOOKUPS } from './lookup-catalogue.ts';

const SHORT_FORMS = /\b(apk|crm|gl|ip|ui)\b/g;

const wordsOf = (name: string) => {
  const words = name.toLowerCase().replaceAll('_', ' ').replace(SHORT_FORMS, (short) => short.toUpperCase());
  return words.charAt(0).toUpperCase() + words.slice(1);
};

/** Codes that the app compares with may be renamed by an enterprise, but not switched off. */
const ENTERPRISES_MAY = { can_edit_display_name: true, can_edit_description: true, can_disable: false };

export default seed('lookups', 1, async ({ addAll, enterprise }) => {
  const owner = enterprise(0);
  const types = await addAll(
    lookupType,
    FIRST_LOOKUPS.map(({ name, application }) => ({
      enterprise: owner,
      lookup_type_name: name,
      lookup_type_display_name: wordsOf(name),
      description: '',
      application_name: application,
      is_enabled: true,
      non_zero_enterprise_settings: {
        can_create_lookup_names: true,
        can_edit_lookup_display_names: true,
        can_edit_lookup_descriptions: true,
        can_disable_lookup_names: true,
      },
      language_translations: [],
    })),
  );
  await addAll(
    lookupCode,
    types.flatMap(({ _id: lookup_type_id, lookup_type_name, lookup_type_display_name }, i) =>
      FIRST_LOOKUPS[i]!.codes.map(({ key, text, about, translations }) => ({
        enterprise: owner,
        lookupType: { lookup_type_id, lookup_type_name, lookup_type_display_name },
        lookup_name: key,
        lookup_display_name: text,
        description: about,
        is_enabled: true,
        non_zero_enterprise_settings: ENTERPRISES_MAY,
        language_translations: translationsOf(translations, 'lookup_display_name'),
      })),
    ),
  );
});
