import type { EnterpriseRef, LookupRef } from '../../records/references.ts';
import type { UserPreferences } from './preferences.ts';

/** Who has signed in, as the app keeps it for the session. */
export interface LoginUser {
  user_id: number;
  user_profile_id: number;
  user_account: string;
  user_alias_name: string;
  f_name: string;
  l_name: string;
  user_image_path: string;
  user_image_name: string;
  mobile_number: string;
  enterprise: EnterpriseRef & {
    _id: number;
    enterprise_icon_file_path?: string;
    enterprise_icon?: string;
    enterprise_image_path: string;
    parent_enterprise_id?: number;
    allow_child_enterprises: boolean;
    enterprise_category?: LookupRef;
    enterprise_type?: LookupRef;
  };
  /** The part that the person has in approvals, such as "HR_MANAGER". */
  approver_role?: string;
  preferences: UserPreferences;
  generalsettings: { configoption_json: Record<string, unknown> };
  user_role: LookupRef;
  user_types: { user_type_id: number }[];
  userRoleAndTypeHistoryTypeIds: number[];
  userRoleAndTypeHistoryObj: Record<string, Record<string, { is_active: boolean }>>;
  /** Equal to `createdAt` on the first sign-in. */
  last_active: string;
  createdAt: string;
}

/** The body of a sign-in reply; the session token travels in the header "token". */
export interface LoginReplyBody {
  user: LoginUser;
  s3BucketUrl: string;
  s3Url: string;
  callToken: string;
}

/** The server's reasons for refusing a sign-in. */
export const SIGN_IN_REFUSALS = { WRONG: 2009, INACTIVE: 2011, NO_MEMBERSHIP: 2015, LOCKED: 2034 } as const;

/** What the app tells about the device of a sign-in, for the login history. */
export interface LoginHistoryInfo {
  username: string;
  user_account: string;
  /** Where push messages reach the device or the browser. */
  fcmtoken: string;
  browsertoken: string;
  browser_name: string;
  browser_version: string;
  OS: string;
  user_agent: string;
  device_type: string;
  ip_address: string | null;
}

export interface LoginRequest {
  /** The account's name or its alias. */
  user_account: string;
  password: string;
  loginEnterpriseId: string | null;
  historyObj: LoginHistoryInfo;
}

/** What the app tells about the device of a sign-out. */
export interface LogoutInfo {
  device_type: string;
  user_agent: string;
  browser_name: string;
  browser_version: string;
  OS: string;
  ip_address: string;
  user_id: string;
}
