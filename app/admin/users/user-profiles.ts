/*
 * Declares the pages for the profiles of one account: list, create, edit, view and change of
 * status, under that account as parent. The list gets its rows from `profilesOf`, and a new
 * profile starts from the account's details. `profilesOfPerson` mounts the same kind again on a
 * profile's view, where the parent is a profile and the account has to be found through
 * `accountOf`. Many functions here call `inject`, which they must do before their first `await`.
 */
import { inject } from '@angular/core';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { preferencesPart } from '../../framework/blocks/record-parts.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { linkCell } from '../../framework/table/link-cell.ts';
import { GroupHandOver } from './group-hand-over.ts';
import { isManaged, isSwitchable } from './user-actions.ts';
import {
  accountOf,
  attributesField,
  enterprisePreferences,
  pictureField,
  roleField,
  statusFields,
} from './user-fields.ts';
import { codes, type UserForm } from './user-options.ts';

/** An account as those read it who manage one of its profiles. */
const managedAccount = { ...userAccount, path: 'useraccounts' };

/**
 * Needs the caller's injection context, so it cannot be called after an `await`.
 */
const profilesOf = (accountId: number | undefined) =>
  inject(Collections)
    .of(userProfile)
    .special<ManagedProfile[]>('ofAccount', [['user_id', accountId]], true);

/** Where the administrator works and the person has no profile yet. */
async function getEnterPriseList({ parent }: UserForm) {
  // Both requests start before anything is awaited, which keeps both uses of `inject` within the
  // injection context and lets the requests run side by side.
  const [choices, profiles] = await Promise.all([
    inject(Collections).of(userAccount).special<(EnterpriseRef & { ID: number; NAME: string })[]>('enterprises'),
    profilesOf(parent!._id),
  ]);
  // Leaves out the choice with ID 0 and enterprises that already have a profile. Choices 0, 4 and
  // 9 with a profile in 4 leave only 9.
  return choices.filter(({ ID }) => ID !== 0 && !profiles.some(({ enterprise }) => enterprise.enterprise_id === ID));
}

/**
 * The account's preferences are spread last, so they win over the enterprise's for each top-level
 * key. The picture is taken over only if both path and name are filled; otherwise the spread adds
 * nothing.
 */
async function startFromAccount(form: UserForm) {
  const account = form.parent as UserAccount;
  const { f_name, l_name, mobile_number, email, user_image_path, user_image_name } = account;
  return {
    display_name: `${f_name} ${l_name}`,
    alternative_phone: mobile_number,
    alternative_email: email,
    preferences: { ...(await enterprisePreferences(form)), ...account.preferences },
    ...(user_image_path &&
      user_image_name && {
        alternative_user_image_path: user_image_path,
        alternative_user_image_name: user_image_name,
      }),
  };
}

/**
 * With `||`, an empty address on the profile also falls back to the account's. In a list row
 * `user_id` may be a bare id, and then the fallback is `undefined`.
 */
const emailOf = (profile: ManagedProfile) => profile.alternative_email || accountOf(profile).email;

/**
 * The email is required on the form, so a profile that relies on the account's address would
 * otherwise open with that field empty.
 */
const startOfStored = ({ record }: UserForm) => ({ alternative_email: emailOf(record!) });

function linkedEnterprise({ _id, enterprise: { enterprise_id, short_name: text } }: ManagedProfile) {
  const markup = linkCell(text, `short_name${_id}`, `/enterprises/enterprises/${enterprise_id}/view`);
  // Without the right to view enterprises the cell is plain text, with no link to a page that the
  // user may not open.
  return inject(RightsService).can('ENTERPRISES', 'VIEW') ? { text, markup } : text;
}

/**
 * Adds the stored status to the shared rule, so a profile offers at most one of the two switches.
 * One with `DEACTIVATE` offers neither.
 */
const switching = (from: string): RecordAction<ManagedProfile> => ({
  when: (profile, context) => isSwitchable(profile, context) && profile.status.lookup_name === from,
});

/** One account's profiles, one for each enterprise. */
export const userProfiles = kind<ManagedProfile>(userProfile, {
  page: 'USER_PROFILES',
  // The server judges profiles by the rights of the users page.
  rightsPage: 'USERS',
  title: 'COMMON_PAGE_TITLES.USER_PROFILES',
  recordTitle: 'COMMON_PAGE_TITLES.USER_PROFILE',
  base: '/users',
  module: 'users',
  paths: { list: '/users/:parentId/userprofiles', create: '/users/:parentId/userprofile-create' },
  parent: under<UserAccount>(managedAccount, {
    key: 'user_id._id',
    name: ({ f_name, l_name }) => `${f_name} ${l_name}`,
    values: ({ _id, f_name, l_name }) => ({ user_id: _id, f_name, l_name }),
  }),
  fields: {
    enterprise: {
      label: 'COMMON_PAGE_TITLES.ENTERPRISE',
      control: 'select',
      required: true,
      store: 'whole',
      // An enterprise is chosen only while creating. Other modes get an empty list, which spares
      // both requests, and the view takes its text from the record.
      options: (form) => (form.mode === 'create' ? getEnterPriseList(form) : []),
      pick: 0,
      in: ['create', 'view'],
      view: { text: ({ record }) => record?.enterprise.short_name },
    },
    user_account: { label: 'COMMON_FIELDS.USER_NAME', in: ['view'] },
    user_role: {
      ...roleField,
      dependsOn: ['enterprise'],
      // The form holds the role as one lookup object in `user_role`, but it is sent as
      // `user_roles` with id and name apart. Without a role both parts are `undefined`.
      send: ({ values: { user_role } }) => ({
        user_roles: { role_type: user_role?.lookup_id, role_name: user_role?.lookup_name },
      }),
    },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME', required: true },
    alternative_phone: { label: 'COMMON_FIELDS.PHONE_NUMBER' },
    alternative_email: {
      label: 'COMMON_FIELDS.EMAIL',
      required: true,
      view: { text: ({ record }) => emailOf(record!) },
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['create'] },
    ...statusFields,
    alternative_user_image_path: pictureField,
    preferences: preferencesPart(),
    userAttributes: attributesField(false),
  },
  actions: { VIEW: {}, EDIT: { when: isManaged }, ACTIVATE: switching('INACTIVE'), INACTIVATE: switching('ACTIVE') },
  list: {
    title: () => 'COMMON_PAGE_TITLES.USER_PROFILES',
    columns: 'getUserProfilesHeaders',
    track: 'USERSPROFILE_LIST',
    // The parent is the account itself here, so its `_id` is the key; `profilesOfPerson` has to
    // replace this function because its parent is a profile.
    fetch: ({ parent }) => profilesOf(parent!._id),
    cells: {
      'enterprise.short_name': linkedEnterprise,
      user_id: ({ user_account }) => user_account,
      'user_roles.role_name': ({ user_role }) => inject(LookupNames).lookupLanguageTranslations(user_role.lookup_id),
      'status.lookup_name': ({ status }) => inject(LookupNames).lookupLanguageTranslations(status.lookup_id),
    },
    sortAs: { 'user_roles.role_name': 'user_role.lookup_name' },
    links: ['display_name'],
    lines: ['enterprise.short_name', ['display_name', 'user_role'], 'alternative_phone'],
  },
  create: { track: 'USERSPROFILE_CREATE', start: startFromAccount, order: ['alternative_phone'], files: () => ({}) },
  edit: {
    track: 'USERSPROFILE_EDIT',
    start: startOfStored,
    title: ({ display_name }) => display_name,
    order: ['alternative_phone'],
  },
  view: { track: 'USERSPROFILE_VIEW' },
  status: {
    statuses: 'USER_STATUSES',
    reasons: 'REASONS_USER_PROFILE',
    toast: 'TOAST_SUCCESS_EDIT',
    // Pairs the reasons in the same way as `statusFields`: the one for activating goes into
    // `reason_block`, the one for inactivating into `reason_unblock`. Keep both places in step.
    body: ({ status, reason_activate, reason_inactivate }) => ({
      reason_block: reason_activate,
      reason_unblock: reason_inactivate,
      status,
    }),
    // Activating asks nothing and sends an empty list. When inactivating, a falsy answer is
    // returned as it is, while an empty list is truthy and still yields a `dependent_groups`
    // entry.
    async prepare(profile, direction) {
      const dependent_groups =
        direction === 'ACTIVATE' ? [] : await inject(GroupHandOver).ask(profile as ManagedProfile);
      return dependent_groups && { dependent_groups };
    },
  },
});

const check = (name: string, label: string): FormField => ({ name, label, control: 'check' });
/**
 * The dotted names match the nested `sync_calendar` object that `start` supplies in
 * `viewUserProfile`, so the two must change together.
 */
const settingsDialog = ({ enterprise }: ManagedProfile): FormField[] => [
  check('default_enterprise', 'USER_PROFILES.DEFAULT_ENTERPRISE'),
  check('default_view', 'NEW_VARIABLES.DEFAULT_CALENDER_VIEW'),
  check('sync_calendar.is_sync_enabled', 'USERS.CALENDAR_IS_SYNCED'),
  {
    name: 'sync_calendar.calendar_type',
    label: 'NEW_VARIABLES.SYNCHRONIZE_CALENDAR',
    control: 'select',
    // `codes` reads no more of the form than its enterprise, and `enterpriseIdOf` looks at the
    // record first, so this small object is enough. The cast hides it from the type check if
    // `codes` ever needs more.
    options: () => codes('CALENDAR_TYPES')({ record: { enterprise }, values: {} } as UserForm),
  },
  { name: 'sync_calendar.mail', label: 'COMMON_FIELDS.EXTENSION', control: 'text', max: 120 },
];

/**
 * The strict comparison turns a missing flag into false.
 */
export const isDefault = ({ enterprise }: ManagedProfile): boolean =>
  (enterprise as { default_enterprise?: boolean }).default_enterprise === true;

/**
 * Serves both SETTINGS and OPEN in `profilesOfPerson`; OPEN differs only in its `only: 'tap'`.
 */
const viewUserProfile: RecordAction<ManagedProfile> = {
  label: 'USERS.PROFILE_SETTINGS',
  icon: 'sliders',
  right: 'EDIT',
  when: isManaged,
  ask: settingsDialog,
  submitLabel: 'COMMON_BUTTONS.BUTTON_SUBMIT',
  // `default_enterprise` sits inside the profile's `enterprise`, `default_view` on the profile
  // itself. Missing values become false or an empty object, so the dialog starts with defined
  // values.
  start: (profile) => ({
    default_enterprise: isDefault(profile),
    default_view: !!profile.default_view,
    sync_calendar: profile.sync_calendar ?? {},
  }),
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
};

/** The same list on the view of one of these profiles. */
export const profilesOfPerson = mount(userProfiles, {
  base: userProfiles.base,
  paths: userProfiles.paths,
  parent: undefined,
  actions: { SETTINGS: viewUserProfile, OPEN: { ...viewUserProfile, only: 'tap' }, VIEW: {} },
  list: {
    track: undefined,
    // The parent is a profile here, so its own `_id` would be the wrong key. `accountOf` finds the
    // account's id whether `user_id` holds the whole account or only its id.
    fetch: ({ parent }: PageContext<ManagedProfile>) => profilesOf(accountOf(parent as ManagedProfile)._id),
  },
});
