import { core } from '../../records/record-core.ts';
import type { PersonRef, TenantRecord } from '../../records/references.ts';

/** One sign-in, with the device it came from and when it ended. */
export interface LoginHistory extends TenantRecord {
  user_profile: PersonRef & { user_account: string };
  login_time: string;
  /** Null while no sign-out has been noted. */
  logout_time: string | null;
  ip_address: string;
  device_type?: string;
  OS?: string;
  browser_name?: string;
  browser_version?: string;
  USER_AGENT?: string;
}

export const loginHistory = core<LoginHistory>({
  path: 'loginhistory',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name', 'user_profile.user_account'],
  page: 'LOGIN_HISTORY',
  indexed: ['user_profile._id', 'login_time'],
});
