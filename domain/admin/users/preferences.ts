import { fontSizesList } from '../../constants/figures.ts';
import { lookup, number, object, text } from '../../records/fields.ts';
import type { LookupRef } from '../../records/references.ts';

/** The preferences of a person, or the defaults of an enterprise. */
export interface UserPreferences {
  default_language?: { language_id: number; language_name: string; language_code: string };
  default_timezone?: LookupRef;
  default_theme?: LookupRef;
  default_currency?: LookupRef;
  default_currency_format?: LookupRef;
  default_date_format?: LookupRef;
  default_rows_per_page?: number;
  default_font_size?: string;
  default_font?: LookupRef;
}

type Preferring = { readonly preferences?: UserPreferences } | undefined;

/** What people haven't chosen comes from their account, or else from their own enterprise, wherever they work. */
export const preferencesInEffect = (profile: Preferring, account: Preferring, home: Preferring): UserPreferences => ({
  ...home?.preferences,
  ...account?.preferences,
  ...profile?.preferences,
});

export const ROWS_PER_PAGE = ['10', '15', '25', '50', '100'];
export const FONT_SIZES = fontSizesList[0]!.split(',');

const asShown = (values: readonly string[]) => Object.fromEntries(values.map((value) => [value, value]));

/** For a core's `fields`. */
export const preferenceSpecs = {
  preferences: object(),
  'preferences.default_language.language_id': number(),
  'preferences.default_language.language_name': text({ max: 80 }),
  'preferences.default_language.language_code': text({ max: 10 }),
  'preferences.default_timezone': lookup('TIME_ZONES'),
  'preferences.default_theme': lookup('UI_THEMES'),
  'preferences.default_currency': lookup('CURRENCIES'),
  'preferences.default_currency_format': lookup('AMOUNT_FORMATS'),
  'preferences.default_date_format': lookup('DATE_FORMATS'),
  'preferences.default_rows_per_page': number({ options: asShown(ROWS_PER_PAGE) }),
  'preferences.default_font_size': text({ options: asShown(FONT_SIZES) }),
  'preferences.default_font': lookup('FONT_NAMES'),
};
