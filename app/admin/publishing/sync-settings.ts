import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type SyncSetting, syncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { pageCascade } from '../../framework/field-groups/page-cascade.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { PublishedPages } from '../../framework/header/published-pages.ts';
import { kind } from '../../framework/kinds/kind.ts';

const yesOrNo = (on: boolean) =>
  inject(TranslateService).instant(`COMMON_BUTTONS.BUTTON_${on ? 'YES' : 'NO'}`) as string;

export const syncSettings = kind(syncSetting, {
  title: 'COMMON_PAGE_TITLES.SYNC_SETTINGS',
  base: '/configoptions/syncsettings',
  fields: {
    ...pageCascade<SyncSetting>({ application: 'application', page: 'page' }),
    sync_frequency: { label: 'SYNC_SETTINGS.FREQUENCY_IN_SECONDS', required: true },
    last_synced_date: {
      label: 'SYNC_SETTINGS.LAST_SYNC_DATE',
      control: 'shown',
      view: { format: 'date' },
      in: ['edit'],
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    is_syncable: { label: 'SYNC_SETTINGS.SYNCABLE' },
    is_publishable: { label: 'SYNC_SETTINGS.PUBLISHABLE' },
    is_enabled_for_enterprise_users: { label: 'SYNC_SETTINGS.ENABLED_FOR_ENTERPRISE_USERS' },
    $publishing: {
      ...shown<SyncSetting>('COMMON_FIELDS.NOTES', () => 'SYNC_SETTINGS.ABOUT_PUBLISHING'),
      wide: true,
      when: ({ values }) => !!values.is_publishable,
    },
  },
  actions: { EDIT: {} },
  list: {
    columns: 'getSyncSettingsConfigurationHeaders',
    cells: {
      enterprise_value: ({ enterprise }) => enterprise.short_name,
      application_value: ({ application }) => inject(LookupNames).lookupLanguageTranslations(application.lookup_id),
      page_value: ({ page }) => page.page_name,
      page_display_value: async ({ page }) =>
        (await inject(PublishedPages).nameOf(page.page_name)) ?? page.page_display_name,
      last_synced_date: ({ last_synced_date: date }) => date && inject(DatesService).dbTimezoneFormatWithHours(date),
      issyncable: ({ is_syncable }) => yesOrNo(is_syncable),
      ispublishable: ({ is_publishable }) => yesOrNo(is_publishable),
      isenabled: ({ is_enabled }) => yesOrNo(is_enabled),
    },
    lines: ['page.page_display_name', ['application', 'last_synced_date']],
    empty: 'SYNC_SETTINGS.EMPTY',
  },
  create: { start: () => ({ sync_frequency: 600 }), codes: { 409: 'SYNC_SETTINGS.EXISTS' } },
  edit: { title: ({ page }) => inject(PublishedPages).shown(page) },
});
