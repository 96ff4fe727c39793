import { inject } from '@angular/core';
import { labelTranslation, type LabelTranslation } from '../../../domain/admin/config/label-translation.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { translationTable } from '../../framework/lines/translations.ts';
import { PublishedPages } from '../../framework/header/published-pages.ts';

const pagesOfEnterprise = () => {
  const lookups = inject(RecordLookups);
  return lookups.getApplicationNames(lookups.getSelcetedEnterpriseObj().enterprise_id);
};

const applications = async () => {
  const names = inject(LookupNames);
  const found = new Map((await pagesOfEnterprise()).map(({ application }) => [application.lookup_id, application]));
  return [...found.values()].map((application) => ({
    ...application,
    ID: application.lookup_id,
    NAME: names.lookupLanguageTranslations(application.lookup_id) || application.lookup_name,
  }));
};

const pagesOfApplication = async ({ values }: FormContext<LabelTranslation>) => {
  const chosen = values.module_view?.application?.lookup_name;
  const entries = chosen ? await pagesOfEnterprise() : [];
  return entries
    .filter(({ application }) => application.lookup_name === chosen)
    .map(({ module }) => ({ ...module, ID: module.page_id, NAME: module.page_display_name }));
};

const asLookup = (option: object): LookupRef => {
  const { lookup_id, lookup_name } = option as LookupRef;
  return { lookup_id, lookup_name };
};

/** A label is identified by the page that shows it. */
const pageName = ({ module_view }: LabelTranslation) => inject(PublishedPages).shown(module_view?.page);

export const labelTranslations = kind(labelTranslation, {
  title: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
  base: '/admin/languagetranslations',
  fields: {
    'module_view.application': {
      label: 'GENERAL_SETTINGS.APPLICATIONS',
      control: 'search',
      options: applications,
      store: asLookup,
      clears: ['module_view.page'],
    },
    'module_view.page': {
      label: 'COMMON_FIELDS.PAGE',
      control: 'search',
      options: pagesOfApplication,
      dependsOn: ['module_view.application'],
      store: 'whole',
    },
    label_group: { label: 'COMMON_FIELDS.LABEL_GROUP', control: 'search' },
    label_key: { label: 'COMMON_FIELDS.LABEL_KEY' },
    label_key_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    language_translations: translationTable('languagetranslations'),
  },
  actions: { EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getLanguageTranslationsHeaders',
    track: 'LANGUAGE_TRANSLATIONS_LIST',
    empty: 'LANGUAGE_TRANSLATIONS.EMPTY',
    tiles: true,
    lines: ['label_key_display_name', 'label_key', ['label_group', 'module_view.page.page_display_name']],
    sortAs: {
      'module_view.application': 'module_view.application.lookup_name',
      label_group: 'label_group.lookup_name',
    },
  },
  create: { track: 'LANGUAGE_TRANSLATIONS_CREATE', order: ['label_group', 'label_key', 'label_key_display_name'] },
  edit: {
    track: 'LANGUAGE_TRANSLATIONS_CREATE',
    title: pageName,
    order: ['label_key_display_name'],
    // Read-only fields are sent back unchanged.
    body: ({ record }) => ({
      label_key: record?.label_key,
      label_group: record?.label_group,
      module_view: record?.module_view,
      enterprise: record?.enterprise,
    }),
  },
  view: { track: 'LANGUAGE_TRANSLATIONS_CREATE', title: pageName },
});
