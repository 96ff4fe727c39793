import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { enterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { maySetExpiry, PRESENTED_TYPES } from '../../../domain/admin/users/managing-people.ts';
import { DEFAULT_EXPIRY, userProfile, type ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { aboutMail } from '../../core/environment.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { addressPart, preferencesPart } from '../../framework/blocks/record-parts.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { EnterpriseSports } from '../../social/index.ts';
import { creatingUser } from './new-user-action.ts';
import { RequestNames } from './request-names.ts';
import { userActions, USERS_LIST } from './user-actions.ts';
import {
  accountOf,
  attributesField,
  enterprisePreferences,
  pictureField,
  roleField,
  statusFields,
} from './user-fields.ts';
import { codes, enterpriseIdOf, getUsertypelist, userTypesOf, type UserForm } from './user-options.ts';
import { isDefault, profilesOfPerson } from './user-profiles.ts';
import { userTypeHistory } from './user-type-history.ts';

const BASE = '/users/users';
const MEMBER = 'ENTERPRISE_END_USER';

/** Who has registered an enterprise is its first administrator as a rule. */
async function registrantOf(id: string | null) {
  if (!Number(id)) return {};
  const found = await inject(Collections)
    .of(enterpriseRegistration)
    .get(Number(id))
    .catch(() => undefined);
  const { fname: f_name, lname: l_name, email } = found?.registrant ?? {};
  return { f_name, l_name, email };
}

/** Opened from the athletes or the coaches, the form makes one of them. The address may propose a role. */
async function startOfNew(form: UserForm) {
  const { queryParamMap: query } = inject(ActivatedRoute).snapshot;
  const page = query.get('page') ?? '';
  const [registrant, preferences, roles, types, $forbidden] = await Promise.all([
    registrantOf(query.get('registration')),
    enterprisePreferences(form),
    codes('USER_ROLES')(form),
    userTypesOf(enterpriseIdOf(form)),
    codes('PROFANITY_FILTERS')(form),
  ]);
  const role = roles.find(({ lookup_name }) => lookup_name === (query.get('role') ?? MEMBER));
  const $isFixed = PRESENTED_TYPES.includes(page);
  return {
    ...registrant,
    preferences,
    $forbidden: $forbidden.map(({ NAME }) => NAME.toLowerCase()),
    $isFixed,
    expiry_date: DEFAULT_EXPIRY,
    user_role: role && { lookup_id: role.lookup_id, lookup_name: role.lookup_name },
    user_types: $isFixed ? (types[MEMBER] ?? []).filter(({ user_type_name }) => user_type_name === page) : [],
  };
}

function changeUserName({ values: { user_account: name, $forbidden = [] } }: UserForm): string | undefined {
  if (!name || !($forbidden as string[]).includes(name.trim().toLowerCase())) return undefined;
  return inject(TranslateService).instant('REGISTRATION.FORBIDDEN_NAME', { name }) as string;
}

function startOfStored({ record }: UserForm) {
  const { gender, nick_name, user_alias_name } = accountOf(record!);
  const $sports = inject(EnterpriseSports).chosenBy(record!);
  return { gender, nick_name, user_alias_name, $sports, default_enterprise: isDefault(record!) };
}

async function confirmDefault({ values }: UserForm) {
  if (!values.default_enterprise) return undefined;
  const question = 'COMMON_CONFIRM_MESSAGES.CONFIRM_ENABLE_ENTERPRISE_AS_DEFAULT';
  return { default_enterprise: await inject(Dialogs).confirm(question) };
}

const typeNames = ({ user_types = [] }: ManagedProfile) =>
  user_types.map((type) => inject(RequestNames).typeOf(type) || type.user_type_display_name).join(', ');
const isFan = ({ user_role, user_types = [] }: ManagedProfile) =>
  user_role.lookup_name === 'ENTERPRISE_EXTERNAL_USER' && user_types.some((type) => type.user_type_name === 'FAN');
/** The star users are these pages under another address. */
const pageOf = ({ _id }: ManagedProfile, mode: string, { route }: PageContext<ManagedProfile>) =>
  `${route.snapshot.url[0]?.path === 'stars' ? '/stars/users' : BASE}/${_id}/${mode}`;

/** The people of an enterprise, for those who administer them. */
export const users = kind<ManagedProfile>(userProfile, {
  title: 'COMMON_PAGE_TITLES.USERS',
  recordTitle: 'USERS.USER',
  base: BASE,
  paths: { list: USERS_LIST },
  fields: {
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    user_account: {
      label: 'COMMON_FIELDS.USER_NAME',
      check: changeUserName,
      checksAtOnce: true,
      fixed: ['edit'],
    },
    email: { label: 'COMMON_FIELDS.EMAIL', in: ['create'] },
    'user_id.email': { label: 'COMMON_FIELDS.EMAIL', in: ['edit', 'view'], locked: true },
    nick_name: { label: 'USERS.NICK_NAME', in: ['edit'] },
    // Changing one's own takes the password, which "Change alias" asks for.
    user_alias_name: {
      label: 'NEW_VARIABLES.ALIAS_NAME',
      in: ['edit'],
      locked: ({ record, me }) => record?._id === me,
    },
    gender: { label: 'REGISTRATION.GENDER', in: ['create', 'edit'] },
    date_of_birth: { label: 'COMMON_FIELDS.DOB', max: () => new Date(), in: ['create'] },
    'user_id.nick_name': { label: 'USERS.NICK_NAME', in: ['view'] },
    'user_id.user_alias_name': { label: 'NEW_VARIABLES.ALIAS_NAME', in: ['view'] },
    'user_id.gender': { label: 'REGISTRATION.GENDER', in: ['view'] },
    'user_id.date_of_birth': { label: 'COMMON_FIELDS.DOB', in: ['view'], view: { format: 'date' } },
    country: { label: 'COMMON_ADDRESS_BLOCK.COUNTRY', control: 'search' },
    $sports: {
      label: 'COMMON_PAGE_TITLES.SPORTS',
      control: 'multi',
      store: ({ ID: sport_id }) => ({ sport_id }),
      options: (form) => inject(EnterpriseSports).getUserSportslist(enterpriseIdOf(form)),
      send: ({ values }) => ({ sports: values.$sports ?? [] }),
      view: { text: ({ record }) => inject(RequestNames).sportsOf({ user_profile_id: record! }) },
    },
    ...inSection<ManagedProfile>('USERS.MEMBERSHIP', {
      user_role: {
        ...roleField,
        locked: ({ values, record, me }) => !!values.$isFixed || record?._id === me,
        send: true,
        clears: ['user_types'],
      },
      user_types: {
        label: 'USERS.USER_TYPE',
        control: 'multi',
        store: 'whole',
        options: getUsertypelist,
        dependsOn: ['user_role'],
        locked: ({ values }) => !!values.$isFixed,
        send: true,
        view: { text: ({ record }) => typeNames(record!) },
      },
      ...statusFields,
      expiry_date: { label: 'COMMON_FIELDS.USER_EXPIRY_DATE', locked: () => !maySetExpiry(session.role) },
      is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['create'] },
      default_enterprise: {
        label: 'USER_PROFILES.DEFAULT_ENTERPRISE',
        control: 'check',
        in: ['edit'],
        changed: confirmDefault,
      },
    }),
    ...inSection<ManagedProfile>('COMMON_BLOCK_TITLES.CALENDAR', {
      'sync_calendar.calendar_type': { label: 'NEW_VARIABLES.SYNCHRONIZE_CALENDAR', in: ['edit', 'view'] },
      'sync_calendar.mail': { label: 'COMMON_FIELDS.EXTENSION', in: ['edit', 'view'] },
      'sync_calendar.is_sync_enabled': { label: 'USERS.CALENDAR_IS_SYNCED', in: ['edit', 'view'] },
      default_view: { label: 'NEW_VARIABLES.DEFAULT_CALENDER_VIEW', in: ['edit', 'view'] },
    }),
    alternative_user_image_path: { ...pictureField, in: ['edit', 'view'] },
    address: addressPart({ flag: 'users', mayBeEmpty: true }),
    preferences: preferencesPart(),
    userAttributes: attributesField(false),
    userTypeAttributes: attributesField(true),
    social_medias: {
      title: 'USERS.SOCIAL_MEDIA',
      in: ['edit'],
      part: () => import('./social-scripts.component.ts').then((file) => file.SocialScriptsComponent),
    },
    $profiles: listBlock(profilesOfPerson, { inputs: { toolbar: false } }),
    $history: listBlock(userTypeHistory, {
      in: ['edit', 'view'],
      inputs: { toolbar: false },
      when: () => inject(RightsService).can('USERTYPE_REGISTRATION_APPROVALS', 'VIEW'),
    }),
  },
  actions: {
    VIEW: {
      go: (person, context) =>
        isFan(person)
          ? `/fans/fans/fan-view/${person._id}`
          : inject(Router).createUrlTree([pageOf(person, 'view', context)], { queryParams: context.menuQuery }),
    },
    ...userActions,
    EDIT: { ...userActions.EDIT, go: (person, context) => pageOf(person, 'edit', context) },
    PROFILE: {
      only: 'view',
      label: 'PEOPLE.PROFILE',
      icon: 'user',
      right: ['MY_PROFILE', 'VIEW'],
      go: ({ _id }) => `/myprofile/${_id}/view`,
    },
    PROFILES: {
      label: 'COMMON_PAGE_TITLES.USER_PROFILES',
      icon: 'address-card',
      right: ['USER_PROFILES', 'VIEW'],
      view: true,
      go: (person) => `/users/${accountOf(person)._id}/userprofiles`,
    },
  },
  list: {
    columns: 'getUsersColumnHeaders',
    tiles: true,
    header: { CREATE: creatingUser(), IMPORT: importing('users') },
    cells: {
      user_role: ({ user_role }) => inject(LookupNames).lookupLanguageTranslations(user_role.lookup_id),
      user_type_display_name: typeNames,
      user_types: typeNames,
    },
    picture: ({ user_image_path, user_image_name }) => user_image_name && `${user_image_path}/${user_image_name}`,
    lines: ['display_name', ['user_role', 'user_types'], 'user_account'],
    filters: {
      fields: {
        usertypeids: {
          label: 'USERS.USER_TYPE',
          control: 'multi',
          store: 'id',
          when: () => !inject(ActivatedRoute).snapshot.paramMap.has('usertype'),
          options: async ({ enterprise: { enterprise_id } }) =>
            Object.values(await userTypesOf(enterprise_id)).flatMap((types) => types ?? []),
        },
      },
    },
    query: ({ route: { snapshot } }) => [
      ['mobileStatus', true],
      ['selected_group_id', snapshot.paramMap.get('groupId')],
      ['user_types.user_type_name', snapshot.paramMap.get('usertype')],
    ],
  },
  edit: { title: ({ display_name }) => display_name, start: startOfStored },
  view: { track: 'USERS_VIEW' },
  logAs: 'UsersListComponent',
});

/** A new account with its profile in the enterprise of the address. A mailed code sets the first password. */
export const newUser = mount(users, {
  base: BASE,
  paths: { list: USERS_LIST, create: `${BASE}/:parentId/create` },
  parent: under(enterprise, { key: 'enterprise.enterprise_id' }),
  create: {
    start: startOfNew,
    toast: aboutMail('USERS.INVITED'),
  },
  logAs: 'UserCreateComponent',
});
