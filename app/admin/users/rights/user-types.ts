/*
 * Declares the user type record as a kind: its fields, actions and list, and how its create, edit
 * and view pages behave. Most of it is plain data that `recordRoutes` turns into routes. The
 * functions in it are called later with the form or the record, and those that use `inject` must
 * be started inside an injection context.
 */
import { inject } from '@angular/core';
import { mayGiveRole } from '../../../../domain/admin/users/managing-people.ts';
import { userType } from '../../../../domain/admin/users/user-type.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { session } from '../../../core/session/session.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { translationTable } from '../../../framework/lines/translations.ts';
import { onPhone } from '../../config/enterprise-switches.ts';

export const userTypes = kind(userType, {
  title: 'COMMON_PAGE_TITLES.USER_TYPES',
  recordTitle: 'COMMON_PAGE_TITLES.USER_TYPE',
  base: '/admin/usertypes',
  fields: {
    user_role: {
      label: 'COMMON_PAGE_TITLES.USER_ROLE',
      // Offers the roles known to the form's enterprise, less those that the session's role may
      // not give.
      options: async ({ enterprise }) => {
        // `inject` has to run before the first `await`, as the injection context has ended when
        // the function resumes.
        const roles = await inject(ConfigurationService).lookupOptions('USER_ROLES', '', enterprise.enterprise_id);
        // `session` is a module import, so its role can still be read after the `await`.
        return roles.filter(({ lookup_name }) => mayGiveRole(session.role, lookup_name));
      },
    },
    user_type_name: { label: 'COMMON_PAGE_TITLES.USER_TYPE', in: ['edit', 'view'] },
    user_type_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    create_parent_profile: { label: 'NEW_VARIABLES.CREATE_PARENT_PROFILE' },
    language_translations: translationTable('usertypes'),
  },
  actions: {
    ACTIVATE: onPhone('INACTIVATE'),
    EDIT: {},
    INACTIVATE: onPhone('ACTIVATE'),
    VIEW: {},
    CHECKBOX: { only: 'table' },
  },
  list: {
    columns: 'getUserTypeHeaders',
    track: 'USERTYPE_LIST',
    tiles: true,
    lines: ['user_type_display_name', ['user_role', 'user_type_name']],
    sortAs: { user_type_display_name: 'enterprises.user_type_display_name', is_enabled: 'enterprises.is_enabled' },
  },
  create: { track: 'USERTYPE_CREATE', exit: 'list' },
  edit: { track: 'USERTYPE_EDIT', body: ({ enterprise }) => ({ enterprise }) },
  view: {
    track: 'USERTYPE_VIEW',
    // The view is headed by the translated name of the role, not by the type's own name.
    title: ({ user_role }) => inject(LookupNames).lookupLanguageTranslations(user_role.lookup_id),
  },
});
