import { list, number, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { TenantRecord } from '../records/references.ts';

/** A person asks to be registered as a user type of the enterprise. All requests together are the person's history. */
export interface UserTypeRegistration extends TenantRecord {
  user_profile_id: number;
  user_id: number;
  user_type_id: number;
  referral_code?: string;
  sports?: { sport_id: number }[];
  start_datetime: string;
  end_datetime?: string;
  status: 'REQUESTED' | 'APPROVED' | 'REJECTED';
  is_active: boolean;
  is_rejected: boolean;
}

export const userTypeRegistration = core<UserTypeRegistration>({
  path: 'userrolesandtypeshistory',
  display: 'status',
  page: 'USERTYPE_REGISTRATION_APPROVALS',
  fields: { user_type_id: number({ required: true }), referral_code: text({ max: 10 }), sports: list() },
  indexed: ['user_profile_id', 'status', 'user_type_id', 'start_datetime'],
});
