import { flag, object, text, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, TenantRecord } from '../../records/references.ts';

/** A named list of lookup codes. */
export interface LookupType extends TenantRecord {
  lookup_type_name: string;
  lookup_type_display_name: string;
  description: string;
  application_name: string;
  is_enabled: boolean;
  /** What an enterprise other than the platform may do with the type. */
  non_zero_enterprise_settings: {
    can_create_lookup_names: boolean;
    can_edit_lookup_display_names: boolean;
    can_edit_lookup_descriptions: boolean;
    can_disable_lookup_names: boolean;
  };
  language_translations: LanguageTranslationEntry[];
}

export const lookupType = core<LookupType>({
  path: 'lookuptypes',
  display: 'lookup_type_display_name',
  search: ['lookup_type_name', 'lookup_type_display_name'],
  page: 'LOOKUP_TYPES',
  fields: {
    lookup_type_name: text({ required: true, fixed: true, max: 80 }),
    lookup_type_display_name: text({ required: true, max: 80 }),
    description: text({ max: 1000 }),
    application_name: text({ required: true, fixed: true }),
    is_enabled: flag(true),
    non_zero_enterprise_settings: object(),
    language_translations: translations(),
  },
  indexed: ['lookup_type_name', 'lookup_type_display_name'],
  unique: [['lookup_type_name']],
  perEnterprise: ['lookup_type_display_name', 'description', 'is_enabled', 'language_translations'],
});
