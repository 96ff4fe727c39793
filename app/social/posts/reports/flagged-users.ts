/*
 * Describes the list and the view of reported people for the framework. The view holds the
 * person's status, counts and the reports, and offers to inactivate or reactivate the account.
 * Both actions share one helper, which decides when they appear and sends the new status.
 */
import { listedName } from '../../../../domain/records/person.ts';
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { flaggedUser, type FlaggedUser } from '../../../../domain/social/posts/reports/flagged-user.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import type { RecordAction } from '../../../framework/actions/record-action.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { listBlock } from '../../../framework/lists/list-block.ts';
import { nameOf, pictureOf } from '../comments/person-looks.ts';
import { reportsOfUser } from './report-lists.ts';

/**
 * Leaves out label and icon, which each action adds after spreading the result.
 */
const setStatus = (status: 'ACTIVE' | 'INACTIVE'): RecordAction<FlaggedUser> => ({
  only: 'view',
  right: 'EDIT',
  // A record without `can_moderate` counts as not allowed. The status test then leaves the useful
  // action: someone ACTIVE can be inactivated, someone INACTIVE can be activated.
  when: ({ users, can_moderate }) => can_moderate === true && users.user_flag_status.lookup_name !== status,
  // `inject` works only in an injection context, so the framework must call `send` within one, and
  // no `await` may come before this call. The id travels in the body and not in the address.
  send: ({ _id }) => inject(AuthService).write('PUT', 'api/v1/flaggedusers', { _id, status }),
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
  after: 'back',
});

/**
 * Inactivating asks for confirmation first, while activating goes ahead at once. The cell for
 * `users.UserReportsCount` takes its number from the record's own `UserReportsCount` and puts it
 * into a translated phrase.
 */
export const flaggedUsers = kind(flaggedUser, {
  title: 'COMMON_PAGE_TITLES.FLAGGED_USERS',
  base: '/flaggedusers/flaggedusers',
  paths: { list: '/flaggedusers/flaggedusers/list' },
  fields: {
    $userName: shown<FlaggedUser>('COMMON_FIELDS.USER_NAME', ({ record }) => listedName(record)),
    'users.user_flag_status': { label: 'COMMON_FIELDS.STATUS' },
    count_groups_active: { label: 'REPORTS.ACTIVE_GROUPS' },
    UserReportsCount: { label: 'REPORTS.COUNT' },
    $reports: listBlock(reportsOfUser, { inputs: { toolbar: false } }),
  },
  actions: {
    VIEW: {},
    INACTIVATE_USER: {
      ...setStatus('INACTIVE'),
      label: 'COMMON_BUTTONS.BUTTON_INACTIVATE',
      icon: 'user-slash',
      confirm: 'MODERATION.CONFIRM_INACTIVATE',
    },
    ACTIVATE_USER: { ...setStatus('ACTIVE'), label: 'COMMON_BUTTONS.BUTTON_ACTIVATE', icon: 'user-check' },
  },
  list: {
    columns: 'getflaggedUsersData',
    picture: pictureOf,
    cells: {
      imageName: nameOf,
      'users.reported_user_profile.f_name': nameOf,
      'users.UserReportsCount': ({ UserReportsCount: count }) =>
        inject(TranslateService).instant('MODERATION.REPORT_COUNT', { count }) as string,
    },
    lines: ['users.reported_user_profile.f_name', ['users.user_flag_status', 'users.UserReportsCount']],
    empty: 'MODERATION.NO_USERS',
    tiles: true,
    track: 'FLAGGEDUSERS_LIST',
  },
  view: { track: 'FLAGGEDUSERS_VIEW', title: nameOf },
});
