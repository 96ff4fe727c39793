/*
 * Reads the choices that a profile form offers: lookup codes, roles and user types. The readers
 * that take a form settle the enterprise through `enterpriseIdOf`, which prefers the stored
 * record, then the form's value, then the selected enterprise.
 */
import { inject } from '@angular/core';
import { mayGiveRole } from '../../../domain/admin/users/managing-people.ts';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { session } from '../../core/session/session.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';

export type UserForm = FormContext<ManagedProfile>;

export interface UserTypeOption {
  readonly ID: number;
  readonly NAME: string;
  readonly user_type_id: number;
  readonly user_type_name: string;
}

/** The platform's administrators open profiles of enterprises other than the selected one. */
export const enterpriseIdOf = ({ record, values, enterprise }: UserForm): number =>
  (record?.enterprise ?? values.enterprise ?? enterprise).enterprise_id;

/**
 * The type is fixed when a field is declared, the form arrives when its options are read. `inject`
 * runs at that second call, which therefore needs an injection context.
 */
export const codes = (type: string) => (form: UserForm) =>
  inject(ConfigurationService).lookupOptions(type, '', enterpriseIdOf(form));

export const getUserRoles = async (form: UserForm) =>
  (await codes('USER_ROLES')(form)).filter(({ lookup_name }) => mayGiveRole(session.role, lookup_name));

/** By the lookup name of their role. */
export const userTypesOf = (enterpriseId: number) =>
  inject(PublishedFiles).getDynamicJson<Partial<Record<string, UserTypeOption[]>>>(enterpriseId, 'user_types', 'list');

/**
 * A role without an entry in the published list gives no types instead of an error.
 */
export const getUsertypelist = async (form: UserForm) =>
  (await userTypesOf(enterpriseIdOf(form)))[form.values.user_role?.lookup_name ?? ''] ?? [];
