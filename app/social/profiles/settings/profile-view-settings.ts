/*
 * Declares the settings page that decides which pages appear as sections on profiles, and in which
 * order. `entriesInForce` fills the `$entries` table with the rows in force, matched against the
 * enterprise's module pages, and the dialogs add or change rows, offering pages through
 * `pagesOfApplication`. On sending, `asStored` reduces each row to the stored shape under the name
 * `entries`. A display sequence of 0 is refused in editing only.
 */
import { inject } from '@angular/core';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import { PROFILE_SECTIONS } from '../../../../domain/social/profiles/profile-sections.ts';
import {
  type ProfileViews,
  profileViewsCore,
  type ProfileViewSetting as Entry,
} from '../../../../domain/social/profiles/profile-view-settings.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { MyProfileService } from '../../../core/users/my-profile-service.ts';
import type { Option } from '../../../framework/controls/option.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { settings } from '../../../framework/settings/settings.ts';
import { ModulePages } from '../own/module-pages.ts';

/**
 * The dialog's note depends on this: it shows for a page that no section lists.
 */
const hasSection = (page: string) => PROFILE_SECTIONS.some(({ pages }) => pages.some((one) => one === page));

/** What profiles show now, which is the standard list until the enterprise saves its own. */
async function entriesInForce({ enterprise }: FormContext<ProfileViews>): Promise<Entry[]> {
  // Both calls start before the wait, which lets them run side by side and keeps `inject` inside
  // its context.
  const [{ rows }, pages] = await Promise.all([
    inject(MyProfileService).profileViewEntries(enterprise.enterprise_id),
    inject(ModulePages).getModuleSettingsList(enterprise.enterprise_id),
  ]);
  return rows.flatMap((entry) => {
    const found = pages.find(({ module }) => module.page_name === entry.page.page_name);
    // A row without a module page stays as it is if it already carries an application; otherwise
    // it is dropped, since `asStored` reads the application of each row.
    if (!found) return 'application' in entry ? [entry as Entry] : [];
    const { application, ID, NAME } = found;
    // Application, page id and shown name come from the module list, while order and enabled state
    // stay the row's own. A row with page id 3 whose module has `ID` 8 goes on with 8.
    return [{ ...entry, application, page: { page_id: ID, page_name: entry.page.page_name }, page_value: NAME }];
  });
}

async function pagesOfApplication({ enterprise, values }: FormContext<Entry>): Promise<Option[]> {
  const pages = await inject(ModulePages).getModuleSettingsList(enterprise.enterprise_id);
  // Matches by `lookup_name`, so the offer follows the application chosen in the dialog.
  return pages.filter(({ application }) => application.lookup_name === values.application?.lookup_name);
}

/**
 * Names each stored field, so anything else on a row is left out. Because of `inject` it must run
 * within an injection context. With `is_enabled` false, `is_enabled_value` is `No`.
 */
const asStored = ({ application, page, page_value, display_sequence, is_enabled }: Entry) => ({
  application: { lookup_id: application.lookup_id, lookup_name: application.lookup_name },
  application_value: inject(LookupNames).lookupLanguageTranslations(application.lookup_id),
  page,
  page_value,
  display_sequence,
  is_enabled,
  is_enabled_value: is_enabled ? 'Yes' : 'No',
});

/** Which pages have a section on people's profiles, and in which order. */
export const profileViewSettings = settings<ProfileViews>({
  page: 'PROFILE_VIEW_SETTINGS',
  title: 'COMMON_PAGE_TITLES.PROFILE_VIEWS',
  base: '/configoptions/profileviewsettings',
  module: 'profileviewsettings',
  option: configOptionNamesEnum.profileViewSettings,
  listAs: 'entries',
  core: { fields: { $entries: profileViewsCore.fields!.entries } as never },
  fields: {
    $entries: {
      ...lineTable<Entry, ProfileViews>({
        label: 'COMMON_PAGE_TITLES.PROFILE_VIEWS',
        name: 'COMMON_FIELDS.PAGE',
        ids: {
          ADD: { dialog: 'profileViewSettingsCreate' },
          EDIT: { dialog: 'profileViewSettingsEdit' },
          DELETE: { dialog: 'profileViewSettingsDelete' },
        },
        fields: {
          application: { label: 'GENERAL_SETTINGS.APPLICATIONS', pick: 0, fixed: ['edit'], clears: ['page'] },
          page: {
            label: 'COMMON_FIELDS.PAGE',
            control: 'select',
            options: pagesOfApplication,
            dependsOn: ['application'],
            pick: 0,
            fixed: ['edit'],
            // The options are the module pages themselves, hence the cast to reach the page name.
            store: (option) => ({
              page_id: option.ID,
              page_name: (option as Option & { module: Entry['page'] }).module.page_name,
            }),
            // Keeps the shown name in step with the chosen page, as the row stores both.
            changed: ({ chosen }) => ({ page_value: chosen('page')?.NAME }),
            view: { text: ({ values }) => values.page_value ?? '' },
          },
          display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
          is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
          $note: {
            ...shown<Entry>('PROFILE_VIEWS.NOTE', () => 'PROFILE_VIEWS.NO_SECTION'),
            in: ['create', 'edit'],
            wide: true,
            // Waits until a page is chosen, then shows only if no section exists for it.
            when: ({ values }) => !!values.page && !hasSection(values.page.page_name),
          },
        },
        order: [
          'display_sequence',
          ({ mode, values }) =>
            mode === 'edit' && Number(values.display_sequence) === 0
              ? 'COMMON_VALIDATION_MESSAGES.VALID_DISPLAY_SEQUENCE_CAN_NOT_BE_ZERO'
              : undefined,
        ],
      }),
      derive: entriesInForce,
      dependsOn: [],
      locked: false,
      // A list that could not be read must not be stored as an empty one.
      send: ({ values }) => (values['$entries'] ? { entries: (values['$entries'] as Entry[]).map(asStored) } : {}),
    },
  },
});
