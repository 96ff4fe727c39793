import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { userTypeRegistration, type UserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { requestOf } from './user-type-request.ts';

/** Members who have joined lately. Nobody signs in as them. */
const NEWCOMERS = [
  { f_name: 'Noor', m_name: 'Amal', l_name: 'Haddad', nick_name: 'Nono', born: '2009-03-14', in: 1 },
  { f_name: 'Tomas', l_name: 'Lindgren', nick_name: 'Tom', born: '1987-11-02', in: 1 },
  { f_name: 'Wes', m_name: 'James', l_name: 'Carter', born: '2008-07-23', in: 1 },
  { f_name: 'Priya', l_name: 'Raman', born: '2010-01-30', in: 2 },
];

interface Request {
  readonly by: string;
  readonly type: string;
  readonly status: UserTypeRegistration['status'];
  readonly sports: readonly string[];
  /** Days ago. */
  readonly since: number;
  readonly until?: number;
}

const REQUESTS: readonly Request[] = [
  { by: 'noor.haddad', type: 'ATHLETES', status: 'REQUESTED', sports: ['BASKETBALL', 'SOCCER'], since: 1 },
  { by: 'tomas.lindgren', type: 'COACHES', status: 'REQUESTED', sports: ['CRICKET'], since: 3 },
  { by: 'wes.carter', type: 'COACHES', status: 'REJECTED', sports: ['BASEBALL'], since: 20 },
  { by: 'wes.carter', type: 'ATHLETES', status: 'REQUESTED', sports: ['BASEBALL'], since: 6 },
  { by: 'priya.raman', type: 'ATHLETES', status: 'REQUESTED', sports: ['CRICKET'], since: 2 },
  { by: 'ridge.athlete', type: 'ATHLETES', status: 'APPROVED', sports: ['BASKETBALL'], since: 210 },
  { by: 'ridge.coach', type: 'ATHLETES', status: 'APPROVED', sports: ['BASKETBALL'], since: 2400, until: 900 },
  { by: 'ridge.coach', type: 'COACHES', status: 'APPROVED', sports: ['BASKETBALL'], since: 880 },
  { by: 'harbour.employee', type: 'EMPLOYEE', status: 'APPROVED', sports: [], since: 400 },
];

export default seed('user type requests', 22, async ({ add, addAll, enterprise, lookup, daysFromNow, work }) => {
  for (const { born, in: home, ...names } of NEWCOMERS) {
    const { f_name, l_name } = names;
    const user_account = `${f_name}.${l_name}`.toLowerCase();
    const createdAt = daysFromNow(-25);
    const account = await add(userAccount, {
      ...names,
      user_account,
      email: `${user_account}@example.org`,
      date_of_birth: new Date(born).toISOString(),
      createdAt,
    });
    await add(userProfile, {
      enterprise: enterprise(home),
      user_id: account._id,
      user_account,
      user_role: lookup('USER_ROLES', 'ENTERPRISE_END_USER'),
      user_types: [],
      display_name: `${f_name} ${l_name}`,
      f_name,
      l_name,
      status: lookup('USER_STATUSES', 'ACTIVE'),
      is_enabled: true,
      createdAt,
    });
  }
  const asking = { path: 'user_account', is: REQUESTS.map(({ by }) => by) };
  const accounts = await work.records.find(userAccount, asking);
  const profiles = await work.records.find(userProfile, asking);
  const types = await work.records.find(userType);
  const sports = await work.records.find(sport);
  await addAll(
    userTypeRegistration,
    REQUESTS.map(({ by, type, status, sports: named, since, until }) => {
      const profile = profiles.find(({ user_account }) => user_account === by)!;
      return {
        ...requestOf(
          accounts.find(({ user_account }) => user_account === by)!,
          profile,
          types.find(({ user_type_name }) => user_type_name === type)!,
        ),
        enterprise: enterprise(profile.enterprise.enterprise_id),
        sports: sports
          .filter(({ sport_name }) => named.includes(sport_name))
          .map(({ _id, display_name }) => ({ sport_id: _id, sport_name: display_name })),
        start_datetime: daysFromNow(-since, 15),
        end_datetime: until === undefined ? undefined : daysFromNow(-until, 15),
        status,
        is_active: status === 'APPROVED',
        is_rejected: status === 'REJECTED',
      };
    }),
  );
});
