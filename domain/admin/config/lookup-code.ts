import { date, flag, object, text, translations } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, TenantRecord } from '../../records/references.ts';

/** One value of a lookup type: a status, a reason, a category. */
export interface LookupCode extends TenantRecord {
  lookupType: { lookup_type_id: number; lookup_type_name: string; lookup_type_display_name: string };
  lookup_name: string;
  lookup_display_name: string;
  description: string;
  is_enabled: boolean;
  /** What an enterprise other than the platform may change in its own settings of the code. */
  non_zero_enterprise_settings: { can_edit_display_name: boolean; can_edit_description: boolean; can_disable: boolean };
  start_date?: string;
  end_date?: string;
  language_translations: LanguageTranslationEntry[];
}

export const lookupCode = core<LookupCode>({
  path: 'lookupcodes',
  display: 'lookup_display_name',
  search: ['lookup_display_name', 'lookup_name', 'lookupType.lookup_type_name'],
  page: 'LOOKUP_CODES',
  fields: {
    lookupType: object({ required: true, fixed: 'kept' }),
    lookup_name: text({ fixed: 'kept', max: 80 }),
    lookup_display_name: text({ required: true, max: 120 }),
    description: text({ max: 1000 }),
    is_enabled: flag(true),
    non_zero_enterprise_settings: object(),
    start_date: date(),
    end_date: date(),
    language_translations: translations(),
  },
  rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' })],
  indexed: ['lookupType.lookup_type_name', 'lookup_name', 'lookup_display_name'],
  unique: [['lookupType.lookup_type_name', 'lookup_name']],
  perEnterprise: [
    'lookup_display_name',
    'description',
    'is_enabled',
    'start_date',
    'end_date',
    'language_translations',
  ],
  tiles: {
    TOTAL_LOOKUP_CODES: {},
    TOTAL_LOOKUP_CODES_ENABLED: { is_enabled: true },
    TOTAL_LOOKUP_CODES_DISABLED: { is_enabled: false },
    TOTAL_LOOKUP_CODES_SYSTEM_OWNED: { 'enterprise.enterprise_id': 0 },
    TOTAL_LOOKUP_CODES_ENTERPRISE_OWNED: { 'enterprise.enterprise_id': { not: 0 } },
  },
});

/** Whether forms offer the code on a day, such as "2026-03-01". */
export const isOfferedOn = (
  day: string,
  { is_enabled, start_date, end_date }: Pick<LookupCode, 'is_enabled' | 'start_date' | 'end_date'>,
): boolean =>
  is_enabled !== false && !(start_date && start_date.slice(0, 10) > day) && !(end_date && end_date.slice(0, 10) < day);

/** A code's key is made from its first display name and never changes. */
export const lookupKeyOf = (displayName: string): string =>
  displayName
    .toUpperCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, '_')
    .replace(/^_|_$/g, '');
