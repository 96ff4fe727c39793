/*
 * Holds the field and part declarations for forms on a person's profile, with the small readers
 * they rest on. The status field carries the most logic. Changing it runs `statusChanged`, which
 * keeps the result of the hand-over in the form value `$handed`, and `send` later passes that on
 * as `dependent_groups`.
 */
import { inject } from '@angular/core';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { LoggerService } from '../../core/logger.ts';
import type { KindField, KindPart } from '../../framework/forms/form-declaration.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { GroupHandOver } from './group-hand-over.ts';
import { codes, getUserRoles, type UserForm } from './user-options.ts';

type Field = KindField<ManagedProfile>;

/** A single read carries the account; a list's row has its id. */
export const accountOf = ({ user_id }: ManagedProfile): Partial<UserAccount> =>
  typeof user_id === 'object' ? user_id : { _id: user_id };

/**
 * A create form has no record, so this is false there as long as `me` is set.
 */
export const isOwn = ({ record, me }: UserForm): boolean => record?._id === me;

export async function enterprisePreferences(form: UserForm) {
  const read = fromEnterprise<ManagedProfile>(({ preferences }) => ({ preferences }));
  return ((await read(form)) as Partial<ManagedProfile>).preferences;
}

export const roleField: Field = {
  label: 'COMMON_FIELDS.USER_ROLE',
  options: getUserRoles,
  locked: isOwn,
};

export const pictureField: Field = {
  label: 'ENTERPRISES.PICTURE',
  wide: true,
  // The view leaves the picture out when none is stored; the other modes show the field
  // regardless.
  when: ({ mode, record }) => mode !== 'view' || !!record?.alternative_user_image_name,
};

export const attributesField = (ofTypes: boolean): KindPart<ManagedProfile> => ({
  title: ofTypes ? 'USERS.TYPE_ATTRIBUTES' : 'COMMON_PAGE_TITLES.ATTRIBUTES',
  part: () => import('./user-attributes.component.ts').then((file) => file.UserAttributesComponent),
  inputs: { ofTypes },
});

/** Choosing "Inactive" starts the hand-over; calling that off restores the status. */
async function statusChanged({ record, values }: UserForm) {
  const logger = inject(LoggerService);
  // Only going from a stored `ACTIVE` to `INACTIVE` needs a hand-over. Any other choice empties
  // `$handed`, so that groups from an earlier choice are not sent.
  if (values.status?.lookup_name !== 'INACTIVE' || record!.status.lookup_name !== 'ACTIVE') return { $handed: [] };
  const $handed = await inject(GroupHandOver)
    .ask(record!)
    .catch((error: unknown) => logger.setLoggerError('UserEditComponent', 'getUserOraganizedGroups', error));
  // An empty list is truthy and counts as agreement. Otherwise the stored status returns together
  // with `reason_block`, which the change of status had cleared.
  return $handed ? { $handed } : { status: record!.status, reason_block: record!.reason_block };
}

const reason = (status: string, direction: string): Field => ({
  label: `COMMON_FIELDS.REASON_${direction}`,
  in: ['edit', 'view'],
  options: codes(`REASONS_USER_PROFILE_${direction}`),
  // Follows the status chosen in the form, not the stored one, so the reasons swap as soon as the
  // choice changes. One's own profile shows neither.
  when: (form) => form.values.status?.lookup_name === status && !isOwn(form),
});

/** The status with its reasons. Only its owner closes an account, so that status is not on offer. */
export const statusFields = {
  status: {
    label: 'COMMON_FIELDS.STATUS',
    in: ['edit', 'view'],
    locked: isOwn,
    options: async (form) => (await codes('USER_STATUSES')(form)).filter((one) => one.lookup_name !== 'DEACTIVATE'),
    clears: ['reason_block', 'reason_unblock'],
    changed: statusChanged,
    // `$handed` is absent until `statusChanged` has run, hence the empty default.
    send: ({ values: { status, $handed = [] } }) => ({ status, dependent_groups: $handed }),
  } as Field,
  reason_block: reason('ACTIVE', 'ACTIVATE'),
  reason_unblock: reason('INACTIVE', 'INACTIVATE'),
};
