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
