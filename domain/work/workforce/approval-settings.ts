import { isPrivileged } from '../../records/actor.ts';
import { flag, lines, lookup, reference, text } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';

/** Stored data spells the keys so. */
export const APPROVAL_ROLE_KEYS = [
  'self',
  'pl',
  'supervisor',
  'buhead',
  'appraisalcommity',
  'hrexecutive',
  'hrmanager',
  'hradmin',
  'financeexecutive',
  'financemanager',
  'financeadmin',
  'entarpriseadmin',
] as const;
export type ApprovalRoleKey = (typeof APPROVAL_ROLE_KEYS)[number];

export interface RoleFlags {
  create_edit_approve: boolean;
  view: boolean;
}

/** What each approval role may do with the records of one work page. */
export type ApprovalSettingsRow = { page_name: string } & { [role in ApprovalRoleKey]?: RoleFlags };

/** Who acts in an approval role for a business entity. */
export interface ApproverEntry {
  business_entity_name: LookupRef;
  role: LookupRef;
  /** Of the work resource. */
  id: number;
  f_name: string;
  l_name: string;
  user_profile_id: number;
  is_enabled: boolean;
  businessEntityName?: string;
  resourcesName?: string;
  roleName?: string;
  enabled?: 'Yes' | 'No';
}

export interface ApprovalSettings {
  readonly rows: readonly ApprovalSettingsRow[];
  readonly approvers: readonly ApproverEntry[];
}

/** Others could appoint themselves, and then approve their own pay. */
const changedBy = isPrivileged;

export const approvalFlagsCore: SettingsCore<{ approversjson: ApprovalSettingsRow[] }> = {
  changedBy,
  fields: {
    approversjson: lines<ApprovalSettingsRow>({
      fields: {
        page_name: text(),
        ...Object.fromEntries(
          APPROVAL_ROLE_KEYS.flatMap((role) => [
            [`${role}.create_edit_approve`, flag()],
            [`${role}.view`, flag()],
          ]),
        ),
      },
    }),
  },
};

export const approversCore: SettingsCore<{ approvers: ApproverEntry[] }> = {
  changedBy,
  fields: {
    approvers: lines<ApproverEntry>({
      fields: {
        business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
        id: reference('workresources', {
          flat: true,
          copy: { f_name: 'f_name', l_name: 'l_name', user_profile_id: 'user_profile.user_profile_id' },
          shown: ['f_name', 'l_name'],
          required: true,
        }),
        role: lookup('WORK_APPROVAL_ROLES', { required: true }),
        is_enabled: flag(false),
      },
    }),
  },
};
