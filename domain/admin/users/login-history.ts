import { distinct, lastDays } from '../../records/criteria.ts';
import { datetime, text } from '../../records/fields.ts';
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
  device_address?: string;
  OS?: string;
  browser_name?: string;
  browser_version?: string;
  USER_AGENT?: string;
}

export const ACTIVITY_DAYS = [7, 30, 90, 150, 365];

export const loginHistory = core<LoginHistory>({
  path: 'loginhistory',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name', 'user_profile.user_account'],
  page: 'LOGIN_HISTORY',
  fields: {
    login_time: datetime(),
    logout_time: datetime(),
    ip_address: text(),
    device_type: text(),
    OS: text(),
    browser_name: text(),
    browser_version: text(),
  },
  indexed: ['user_profile._id', 'login_time'],
  tiles: {
    ...Object.fromEntries(ACTIVITY_DAYS.map((days) => [`ACTIVITY${days}`, { login_time: lastDays(days) }])),
    USER_COUNT: distinct('user_profile._id'),
  },
});
