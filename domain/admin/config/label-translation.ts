import { distinct } from '../../records/criteria.ts';
import { lookup, object, text, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { ApplicationPage } from './module-settings.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';

/** A label that list settings can show instead of a field's own, with a text for each language. */
export interface LabelTranslation extends TenantRecord {
  label_key: string;
  label_key_display_name: string;
  label_group: LookupRef;
  module_view?: { application?: LookupRef; page?: ApplicationPage };
  language_translations: LanguageTranslationEntry[];
}

export const labelTranslation = core<LabelTranslation>({
  path: 'languagetranslations',
  display: 'label_key_display_name',
  search: ['label_key', 'label_key_display_name'],
  page: 'LANGUAGE_TRANSLATIONS',
  fields: {
    label_key: text({ required: true, fixed: true, max: 120 }),
    label_key_display_name: text({ required: true, max: 120 }),
    label_group: lookup('LABEL_GROUPS', { required: true, fixed: true }),
    module_view: object({ fixed: 'kept' }),
    language_translations: translations(),
  },
  indexed: ['label_key', 'label_group.lookup_id', 'module_view.application.lookup_name', 'module_view.page.page_name'],
  unique: [['label_group.lookup_id', 'label_key']],
  perEnterprise: ['label_key_display_name', 'language_translations'],
  tiles: {
    TOTAL_LANGUAGE_TRANSLATIONS: {},
    TOTAL_APPLICATIONS_COUNT: distinct('module_view.application.lookup_name'),
    TOTAL_PAGE_COUNT: distinct('module_view.page.page_name'),
    TOTAL_LABEL_GROUPS: distinct('label_group.lookup_id'),
  },
});
