import { lookupCode } from '../../domain/config/lookup-code.ts';
import { lookupType } from '../../domain/config/lookup-type.ts';
import { seed } from '../engine/seeds/seed.ts';
import { FIRST_LOOKUPS } from './lookup-catalogue.ts';

const words = (name: string) =>
  name
    .toLowerCase()
    .split('_')
    .map((word, i) => (i === 0 ? word.charAt(0).toUpperCase() + word.slice(1) : word))
    .join(' ');

/** Codes that the app compares with may be renamed by an enterprise, but not switched off. */
const ENTERPRISES_MAY = { can_edit_display_name: true, can_edit_description: true, can_disable: false };

export default seed('lookups', 1, async ({ add, enterprise }) => {
  const owner = enterprise(0);
  for (const [name, codes] of Object.entries(FIRST_LOOKUPS)) {
    const type = await add(lookupType, {
      enterprise: owner,
      lookup_type_name: name,
      lookup_type_display_name: words(name),
      description: '',
      application_name: 'CORE_FEATURES_MANAGER',
      is_enabled: true,
      non_zero_enterprise_settings: {
        can_create_lookup_names: true,
        can_edit_lookup_display_names: true,
        can_edit_lookup_descriptions: true,
        can_disable_lookup_names: true,
      },
      language_translations: [],
    });
    for (const code of codes) {
      const { key, text, about } = typeof code === 'string' ? { key: code, text: undefined, about: undefined } : code;
      await add(lookupCode, {
        enterprise: owner,
        lookupType: { lookup_type_id: type._id, lookup_type_name: name, lookup_type_display_name: words(name) },
        lookup_name: key,
        lookup_display_name: text ?? words(key),
        description: about ?? '',
        is_enabled: true,
        non_zero_enterprise_settings: ENTERPRISES_MAY,
        language_translations: [],
      });
    }
  }
});
