import { core } from '../records/record-core.ts';
import type { PersonRef, TenantRecord } from '../records/references.ts';

/** One sign-in, with the device it came from and when it ended. */
export interface LoginHistory extends TenantRecord {
  user_profile: PersonRef & { user_account: string };
  login_datetime: string;
  logout_datetime?: string;
  ip_address: string;
  device?: string;
  os?: string;
  browser?: string;
  browser_version?: string;
}

export const loginHistory = core<LoginHistory>({
  path: 'loginhistory',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name', 'user_profile.user_account'],
  page: 'LOGIN_HISTORY',
  indexed: ['user_profile._id', 'login_datetime'],
});
