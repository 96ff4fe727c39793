import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { dataVersion } from '../../../domain/admin/publishing/data-version.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { PublishedPage } from '../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { RecordActions } from '../../framework/actions/record-actions.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { SyncSettingsService } from './sync-settings-service.ts';

interface PublishablePage extends PublishedPage, StoredRecord {
  last_synced_date?: string;
  original_last_published_date?: string;
  /** The phone row's last line. */
  published?: string;
}

/** The rows are entries of the module manager; the list follows the versions that publishing makes of them. */
const publishablePage = core<PublishablePage>({
  path: dataVersion.path,
  display: 'page_display_name',
  search: ['page_display_name', 'module.page_name'],
  page: 'DATA_PUBLISH',
  fields: {},
});

const publishing = (isMasterPublish: boolean): RecordAction<PublishablePage> => ({
  confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_PUBLISH',
  send: ({ _id, application }, { enterprise }) =>
    inject(SyncSettingsService).publishData({
      syncId: _id,
      selectedEnterpriseId: enterprise.enterprise_id,
      application,
      languageCode: inject(PublishedFiles).language(),
      isMasterPublish,
    }),
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DATA_PUBLISH',
  logAs: 'publishRecord',
});

const dateOf = ({ last_published_date: date }: PublishablePage) =>
  date && inject(DatesService).dbTimezoneFormatWithHours(date);

export const dataPublish = kind(publishablePage, {
  title: 'COMMON_PAGE_TITLES.DATA_PUBLISH',
  base: '/admin/data',
  fields: {},
  actions: {
    OPEN: { only: 'tap', right: true, run: (page) => inject(RecordActions).openSheet(page) },
    MASTER_PUBLISH: publishing(true),
    MASTER_ROLLBACK: { right: 'MASTER_ROLEBACK', go: ({ _id }) => `/admin/data/${_id}/masterrollback` },
    PUBLISH: publishing(false),
    ROLLBACK: { right: 'ROLEBACK', go: ({ _id }) => `/admin/data/${_id}/rollback` },
  },
  list: {
    columns: 'getDataPublishColumnHeaders',
    rowPage: 'datapublish',
    async fetch({ enterprise }) {
      const names = inject(LookupNames);
      const pages = await inject(SyncSettingsService).getPublishablePages(enterprise.enterprise_id);
      return (pages as PublishablePage[]).map((page) => ({
        ...page,
        application: {
          ...page.application,
          lookup_display_name: names.lookupLanguageTranslations(page.application.lookup_id),
        },
        last_synced_date: page.page_configurations?.sync_config?.last_synced_date,
        original_last_published_date: page.last_published_date,
      }));
    },
    cells: {
      last_published_date: dateOf,
      published: (page) => {
        const texts = inject(TranslateService);
        const version = page.page_configurations?.sync_config?.last_published_version;
        return texts.instant(version ? 'DATA_PUBLISH.VERSION_OF' : 'DATA_PUBLISH.NEVER', {
          version,
          date: dateOf(page),
        }) as string;
      },
    },
    lines: ['page_display_name', 'published'],
    empty: 'DATA_PUBLISH.EMPTY',
  },
});
