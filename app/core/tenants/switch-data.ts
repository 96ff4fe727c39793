import type { LookupRef } from '../../../domain/records/references.ts';

/** An enterprise that the person may change to, as lists and pick lists give it. */
export interface EnterpriseToEnter {
  readonly _id: number;
  readonly enterprise_name: string;
  readonly short_name: string;
  readonly is_predefined?: boolean;
  readonly parent_enterprise_id?: { _id: number; short_name: string };
  readonly allow_child_enterprises?: boolean;
  readonly userProfileId?: number;
  readonly userProfileStatus?: string | LookupRef;
  readonly userProfileRole?: string;
}

/** What a change to another enterprise needs to know of it. */
export function getSwithEnterpriseInputData(chosen: EnterpriseToEnter): string {
  const { _id, enterprise_name, short_name, is_predefined, parent_enterprise_id, allow_child_enterprises } = chosen;
  const { userProfileId, userProfileStatus, userProfileRole } = chosen;
  return JSON.stringify({
    _id,
    enterprise_name,
    short_name,
    is_predefined,
    parent_enterprise_id,
    allow_child_enterprises,
    ID: _id,
    NAME: short_name,
    enterprise_id: _id,
    userProfileId,
    userProfileStatus,
    userProfileRole,
    shortName: short_name,
  });
}
