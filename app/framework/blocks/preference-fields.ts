import type { Language } from '../../../domain/admin/config/languages.ts';
import { FONT_SIZES, ROWS_PER_PAGE, type UserPreferences } from '../../../domain/admin/users/preferences.ts';
import type { LookupCodeListJson, LookupOption } from '../../core/configuration/configuration-service.ts';
import { optionOf, type Option, type OptionId } from '../controls/option.ts';
import type { FormField, Options } from '../forms/form-field.ts';
import { storedId } from '../forms/stored-choice.ts';

/** What the drop-downs offer: the lookup types of an enterprise, and its languages. */
export interface PreferenceLists {
  readonly languages: readonly (Language & Option)[];
  readonly codes: LookupCodeListJson;
}

type Name = keyof UserPreferences;
/** Required to display dates. */
export const NEEDED: readonly Name[] = ['default_language', 'default_timezone', 'default_date_format'];

const LOOKUPS: readonly (readonly [Name, string, string])[] = [
  ['default_timezone', 'PREFERENCES.TIMEZONE', 'TIME_ZONES'],
  ['default_date_format', 'PREFERENCES.DATE_FORMAT', 'DATE_FORMATS'],
  ['default_currency', 'PREFERENCES.CURRENCY', 'CURRENCIES'],
  ['default_currency_format', 'PREFERENCES.CURRENCY_FORMAT', 'AMOUNT_FORMATS'],
  ['default_theme', 'PREFERENCES.THEME', 'UI_THEMES'],
  ['default_font', 'PREFERENCES.FONT', 'FONT_NAMES'],
];
export const PREFERENCE_LOOKUPS = LOOKUPS.map(([, , type]) => type);
const DESCRIBED = ['TIME_ZONES', 'CURRENCIES'];

const named = (code: LookupOption, type: string): LookupOption =>
  DESCRIBED.includes(type) && code.description ? { ...code, NAME: `${code.NAME} - ${code.description}` } : code;
const plain = (id: OptionId): Option => ({ ID: id, NAME: String(id) });
const withStored = (ids: readonly OptionId[], stored: OptionId | undefined): Options => {
  const options = ids.map(plain);
  return stored === undefined || optionOf(options, stored) ? options : [plain(stored), ...options];
};

const asLanguage = (option: Option) => {
  const { language_id, language_name, language_code } = option as Language & Option;
  return { language_id, language_name, language_code };
};
/** Of a time zone the description counts, which says how far it is from UTC. */
const asLookup = (code: object) => {
  const { lookup_id, lookup_name, description } = code as LookupOption;
  return { lookup_id, lookup_name, ...(description && { description }) };
};

/** The fields of the preferences. New records start with the first choice of each. */
export function preferenceFields(
  lists: PreferenceLists | undefined,
  stored: UserPreferences | undefined,
  isNew: boolean,
): FormField[] {
  const pick = isNew ? 0 : undefined;
  const common = (name: Name, options: Options) => ({
    name,
    options,
    required: NEEDED.includes(name) && options.length > 0,
    pick,
  });
  return [
    {
      ...common('default_language', lists?.languages ?? []),
      label: 'PREFERENCES.LANGUAGE',
      control: 'select',
      store: asLanguage,
    },
    ...LOOKUPS.map(([name, label, type]): FormField => {
      const options = (lists?.codes[type] ?? []).map((code) => named(code, type));
      return { ...common(name, options), label, control: type === 'TIME_ZONES' ? 'search' : 'select', store: asLookup };
    }),
    {
      ...common('default_rows_per_page', withStored(ROWS_PER_PAGE.map(Number), stored?.default_rows_per_page)),
      label: 'PREFERENCES.ROWS_PER_PAGE',
      control: 'select',
    },
    {
      ...common('default_font_size', withStored(FONT_SIZES, stored?.default_font_size)),
      label: 'PREFERENCES.FONT_SIZE',
      control: 'select',
    },
  ];
}

/**
 * What an edit form takes from the lists once they are there: the description of the stored time zone, and the theme
 * "DEFAULT" where none is stored.
 */
export function completed(preferences: UserPreferences, { codes }: PreferenceLists): UserPreferences {
  const { default_timezone: zone, default_theme } = preferences;
  const description = zone && optionOf(codes['TIME_ZONES'] ?? [], zone.lookup_id)?.description;
  const theme = default_theme ?? codes['UI_THEMES']?.find(({ lookup_name }) => lookup_name === 'DEFAULT');
  return {
    ...preferences,
    ...(description && { default_timezone: { ...zone, description } }),
    ...(theme && { default_theme: default_theme ?? asLookup(theme) }),
  };
}

/** The rows of a page are a number, also where the choice came as an option or as a text. */
export const rowsPerPage = (choice: unknown): number | undefined =>
  typeof choice === 'number' ? choice : Number.parseInt(String(storedId(choice)), 10) || undefined;
