import { loginHistory } from '../../../domain/admin/users/login-history.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { personOf } from '../../engine/session/sessions.ts';

const DEVICES = [
  { device_type: 'desktop', OS: 'Windows', browser_name: 'Chrome', browser_version: '141' },
  { device_type: 'mobile', OS: 'Android', browser_name: 'Chrome', browser_version: '140' },
  { device_type: 'mobile', OS: 'iOS', browser_name: 'Safari', browser_version: '18' },
  { device_type: 'desktop', OS: 'Linux', browser_name: 'Firefox', browser_version: '143' },
];
const DAYS_AGO = [1, 2, 2, 4, 6, 9, 13, 18, 26, 35, 48, 66, 84, 110, 140, 190, 260, 330];

export default seed('sign-ins', 40, async ({ addAll, enterprise, daysFromNow, work }) => {
  const everybody = await work.records.find(userProfile, { path: 'status.lookup_name', is: 'ACTIVE' });
  for (const id of [1, 3]) {
    const people = everybody.filter((one) => one.enterprise.enterprise_id === id).slice(0, 8);
    await addAll(
      loginHistory,
      DAYS_AGO.map((days, i) => {
        const profile = people[i % people.length]!;
        const person = personOf(profile, undefined);
        const login_time = daysFromNow(-days, 6 + (i % 9));
        return {
          ...DEVICES[i % DEVICES.length],
          enterprise: enterprise(id),
          user_profile: { ...person, user_account: profile.user_account ?? '' },
          login_time,
          logout_time: i % 3 ? new Date(Date.parse(login_time) + (20 + 17 * i) * 60_000).toISOString() : null,
          ip_address: `203.0.113.${20 + id * 10 + (i % people.length)}`,
          createdAt: login_time,
          created_by: person,
          updated_by: person,
        };
      }),
    );
  }
});
