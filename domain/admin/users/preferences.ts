import { fontSizesList } from '../../constants/figures.ts';
import { number, object, text } from '../../records/fields.ts';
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

export const ROWS_PER_PAGE = ['10', '15', '25', '50', '100'];
export const FONT_SIZES = fontSizesList[0]!.split(',');

const asShown = (values: readonly string[]) => Object.fromEntries(values.map((value) => [value, value]));

export const preferenceSpecs = {
  preferences: object(),
  'preferences.default_rows_per_page': number({ options: asShown(ROWS_PER_PAGE) }),
  'preferences.default_font_size': text({ options: asShown(FONT_SIZES) }),
};
