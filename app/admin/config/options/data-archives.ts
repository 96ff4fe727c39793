import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  archivePageOf,
  dataArchive,
  type DataArchiveRecord,
  hasArchivePages,
} from '../../../../domain/admin/config/data-archive.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { RecordActions } from '../../../framework/actions/record-actions.ts';
import { kind } from '../../../framework/kinds/kind.ts';

const labelled = (label: string, text: string) => `${inject(TranslateService).instant(label)}: ${text}`;
const nameOf = ({ lookup_id }: DataArchiveRecord['page']) => inject(LookupNames).lookupLanguageTranslations(lookup_id);
const dateOf = ({ last_archived_date }: DataArchiveRecord) =>
  inject(DatesService).dbTimezoneFormatWithHours(last_archived_date);

/** Listed inside the general settings; it has no address of its own. */
export const dataArchives = kind(dataArchive, {
  title: 'CONFIG_OPTIONS.DATA_ARCHIVE',
  base: '/configoptions/generalsettings',
  module: 'dataarchives',
  fields: {
    $enterprise: {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      control: 'shown',
      view: { text: ({ enterprise }) => enterprise.short_name },
    },
    application: {
      label: 'GENERAL_SETTINGS.APPLICATIONS',
      options: async ({ enterprise }) =>
        (await inject(ConfigurationService).lookupOptions('APPLICATION_NAMES', '', enterprise.enterprise_id)).filter(
          ({ lookup_name }) => hasArchivePages(lookup_name),
        ),
      pick: 0,
      clears: ['page'],
      checksAtOnce: true,
    },
    page: {
      label: 'COMMON_FIELDS.PAGE',
      options: async ({ values, enterprise }) =>
        (await inject(ConfigurationService).lookupOptions('ARCHIVE_PAGES', '', enterprise.enterprise_id)).filter(
          ({ lookup_name }) => archivePageOf(lookup_name)?.application === values.application?.lookup_name,
        ),
      dependsOn: ['application'],
      pick: 0,
    },
  },
  actions: {
    OPEN: { only: 'tap', right: true, run: (archive) => inject(RecordActions).openSheet(archive) },
    ARCHIVE: {
      label: 'COMMON_BUTTONS.BUTTON_UNARCHIVE',
      icon: 'box-open',
      action: 'unarchive',
      send: ({ _id, enterprise, application, page }) => ({ _id, enterprise, application, page }),
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      logAs: 'onActionClicked',
    },
  },
  list: {
    columns: 'getDataArchiveHeaders',
    cells: {
      last_archived_date: dateOf,
      user: ({ last_archived_by: by }) => (by?.f_name ? `${by.f_name} ${by.l_name}` : ''),
      imageName: ({ last_archived_by }) => last_archived_by?.f_name ?? '',
      'application.line': ({ application }) => labelled('COMMON_FIELDS.APPLICATION_NAME', nameOf(application)),
      'page.line': ({ page }) => labelled('COMMON_FIELDS.PAGE', nameOf(page)),
      'last_archived_date.line': (archive) => labelled('COMMON_FIELDS.DATE', dateOf(archive)),
    },
    lines: ['application.line', 'page.line', 'last_archived_date.line'],
    picture: ({ last_archived_by: by }) =>
      by?.user_image_path && by.user_image_name ? `${by.user_image_path}/${by.user_image_name}` : undefined,
    rowPage: 'Archive',
    empty: 'CONFIG_OPTIONS.NO_ARCHIVES',
  },
});
