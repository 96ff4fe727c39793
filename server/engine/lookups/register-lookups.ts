import { translationsOf, type Translations } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { storeDeclared } from '../declared/declared-records.ts';
import type { Server } from '../server.ts';

const SHORT_FORMS = /\b(apk|crm|gl|ip|ui)\b/g;

const wordsOf = (name: string) => {
  const words = name
    .toLowerCase()
    .replaceAll('_', ' ')
    .replace(SHORT_FORMS, (short) => short.toUpperCase());
  return words.charAt(0).toUpperCase() + words.slice(1);
};

/** Codes that the app compares with may be renamed by an enterprise, but not switched off. */
const ENTERPRISES_MAY = { can_edit_display_name: true, can_edit_description: true, can_disable: false };

/** Stores the lookup types and codes that the areas declare. */
export async function registerLookups(server: Server): Promise<void> {
  const declared = server.areas.all('lookup');
  const twice = declared.find((type, i) => declared.findIndex(({ name }) => name === type.name) < i);
  if (twice) throw new Error(`Two areas declare the lookup type ${twice.name}`);
  await server.write(server.itself, async (work) => {
    await storeDeclared(work, lookupType, {
      keyOf: (type) => type.lookup_type_name!,
      records: declared.map(({ name, application }) => ({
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
    });
    const types = await work.records.find(lookupType, { path: 'enterprise.enterprise_id', is: 0 });
    await storeDeclared(work, lookupCode, {
      keyOf: (code) => `${code.lookupType!.lookup_type_name}.${code.lookup_name}`,
      records: types.flatMap(({ _id: lookup_type_id, lookup_type_name, lookup_type_display_name }) =>
        (declared.find(({ name }) => name === lookup_type_name)?.codes ?? []).map((code) => ({
          lookupType: { lookup_type_id, lookup_type_name, lookup_type_display_name },
          lookup_name: code.key,
          lookup_display_name: code.text,
          description: code.about,
          is_enabled: true,
          non_zero_enterprise_settings: ENTERPRISES_MAY,
          language_translations: translationsOf(code.translations, 'lookup_display_name').map((entry) => ({
            ...entry,
            description: code.aboutIn?.[entry.language.language_code as keyof Translations],
          })),
        })),
      ),
    });
  });
}
