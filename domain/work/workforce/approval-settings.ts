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
