import { inject } from '@angular/core';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { ShownUserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { figure, fixed, text } from '../../framework/columns/column.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { RequestNames } from './request-names.ts';
import { userTypeRegistrations } from './user-type-registrations.ts';

const dayOf = (instant: string | undefined) => (instant ? inject(DatesService).dbTimezoneFormat(instant) : '');

/** The user types that one person holds and has held. */
export const userTypeHistory = mount<ShownUserTypeRegistration>(userTypeRegistrations, {
  title: 'COMMON_BLOCK_TITLES.USER_TYPES_HISTORY',
  base: userTypeRegistrations.base,
  parent: under(userProfile, { key: 'user_profile_id' }),
  actions: {},
  list: {
    columns: [
      text('enterprise.short_name', 'COMMON_PAGE_TITLES.ENTERPRISE'),
      text('user_name', 'COMMON_FIELDS.USER_NAME'),
      text('user_type_name', 'COMMON_PAGE_TITLES.USER_TYPES'),
      figure('start_datetime', 'COMMON_FIELDS.START_DATE'),
      figure('end_datetime', 'COMMON_FIELDS.END_DATE'),
    ].map((column) => fixed(column)),
    cells: {
      user_name: ({ user_profile_id }) => inject(TextForms).changeUserNameFormat(user_profile_id),
      user_type_name: (entry) => inject(RequestNames).typeOf(entry) || entry.user_type_display_name,
      start_datetime: ({ start_datetime }) => dayOf(start_datetime),
      end_datetime: ({ end_datetime }) => dayOf(end_datetime),
    },
    lines: ['user_type_name', ['start_datetime', 'end_datetime']],
    tabs: undefined,
    pageSize: 15,
    query: () => [['status', 'APPROVED']],
    empty: 'USERS.NO_HISTORY',
  },
});
