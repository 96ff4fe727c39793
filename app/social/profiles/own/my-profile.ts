/*
 * Declares the form in which people edit their own profile, built on `userProfile`. On opening,
 * `start` adds what the form alone needs: the chosen sports, whether sports apply, the header's
 * language and the picture under its `alternative_` names. On sending, `$sports` turns back into
 * `sports`. After a save, `saved` hands the new profile to the session first, then refreshes the
 * look and tells listeners, and loads the page anew only when the language changed. The EDIT
 * action asks both for the right and for the route's id to be the person's own.
 */
import { inject } from '@angular/core';
import type { UserPreferences } from '../../../../domain/admin/users/preferences.ts';
import { userProfile, type ShownProfile } from '../../../../domain/admin/users/user-profile.ts';
import { hasBrandedPage } from '../../../../domain/social/profiles/profile-sections.ts';
import { LoggerService } from '../../../core/logger.ts';
import { SessionService } from '../../../core/session/session-service.ts';
import { session } from '../../../core/session/session.ts';
import { ThemeService } from '../../../core/themes/theme-service.ts';
import { MyProfileService } from '../../../core/users/my-profile-service.ts';
import { attributesPart } from '../../../framework/blocks/attributes-part.ts';
import { addressPart, preferencesPart } from '../../../framework/blocks/record-parts.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { EnterpriseSports } from '../enterprise-sports.ts';
import { ModulePages } from './module-pages.ts';

type Context = FormContext<ShownProfile>;

/** With the language that was chosen in the header. */
function preferencesOf({ preferences }: ShownProfile): UserPreferences {
  const signedIn = session.user?.preferences;
  const { default_language } = session.preferences;
  // Compares codes, not objects. With `en` in the signed-in profile and `hi` in the header, the
  // form opens with `hi`; with equal codes, or none on both sides, the record's own preferences
  // stay untouched.
  const isChosen = default_language?.language_code !== signedIn?.default_language?.language_code;
  return { ...preferences, ...(isChosen && { default_language }) };
}

async function start({ record }: Context) {
  // All injecting is done before the `await` below, because the injection context is gone after
  // it.
  const [pages, logger] = [inject(ModulePages), inject(LoggerService)];
  const $sports = inject(EnterpriseSports).chosenBy(record!);
  const { enterprise, user_image_path, user_image_name } = record!;
  // A failed read is logged and counts as an empty list, so the form still opens.
  const modules = await pages.getModuleSettingsList(enterprise.enterprise_id).catch((error: unknown) => {
    logger.setLoggerError('MyProfileEditComponent', 'getModuleSettingsList', error);
    return [];
  });
  return {
    $hasSports: hasBrandedPage(modules),
    $sports,
    preferences: preferencesOf(record!),
    alternative_user_image_path: user_image_path,
    alternative_user_image_name: user_image_name,
  };
}

/** The session, the header and the look follow at once; another language takes a reload. */
async function saved(profile: ShownProfile): Promise<void> {
  const sessions = inject(SessionService);
  // Read before `takeOwnProfile`, which may change it; read afterwards, the two would match and
  // the reload below would never come.
  const language = session.language;
  sessions.takeOwnProfile(profile);
  inject(ThemeService).applyStoredLook();
  inject(MyProfileService).changed.next();
  if (language === session.language) return;
  // Awaited so that the menu data is stored before the reload drops the running app.
  await sessions.setMenuDataInLocalStorage(profile.enterprise.enterprise_id);
  location.replace(`myprofile/${profile._id}/view`);
}

/** The form for one's own profile. Its view is a page of its own. */
export const myProfile = kind<ShownProfile>(userProfile, {
  page: 'MY_PROFILE',
  title: 'MY_PROFILE.TITLE',
  base: '/myprofile',
  paths: { list: '/myprofile/:id/view', edit: '/myprofile/:id/myprofile-edit' },
  logAs: 'MyProfileEditComponent',
  fields: {
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    user_role: { label: 'COMMON_FIELDS.USER_ROLE', locked: true },
    $sports: {
      label: 'COMMON_PAGE_TITLES.SPORTS',
      control: 'multi',
      // The option with `ID` 7 is stored as `{ sport_id: 7 }`.
      store: ({ ID: sport_id }) => ({ sport_id }),
      when: ({ values }) => !!values.$hasSports,
      options: ({ record }) => inject(EnterpriseSports).getUserSportslist(record!.enterprise.enterprise_id),
      // With nothing chosen, an empty list is sent instead of no value.
      send: ({ values }) => ({ sports: values.$sports ?? [] }),
    },
    alternative_user_image_path: { label: 'ENTERPRISES.PICTURE', wide: true },
    address: addressPart({ flag: 'users', mayBeEmpty: true }),
    preferences: preferencesPart(),
    userAttributes: attributesPart('USERS', 'userAttributes', 'newUserAttributes'),
    activity_goals: {
      title: 'COMMON_PAGE_TITLES.USER_ACTIVITY_GOALS',
      part: () => import('./activity-goals.component.ts').then((file) => file.ActivityGoalsComponent),
    },
  },
  actions: { EDIT: { right: ({ route, me, can }) => Number(route.snapshot.paramMap.get('id')) === me && can('EDIT') } },
  // Always multipart, with or without a picture.
  edit: { track: 'MYPROFILE_EDIT', start, files: () => ({}), saved },
});
