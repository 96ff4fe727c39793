import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { seed } from '../../engine/seeds/seed.ts';

interface Person {
  readonly account: string;
  readonly first: string;
  readonly last: string;
  readonly role: string;
  readonly in: readonly number[];
  readonly type?: string;
}

/** One account for each role and each kind of member. They share the demo password. */
const PEOPLE: readonly Person[] = [
  { account: 'super.admin', first: 'Sofia', last: 'Marsh', role: 'SUPER_ADMIN', in: [0] },
  { account: 'sub.admin', first: 'Samuel', last: 'Okoro', role: 'SUB_ADMIN', in: [0] },
  { account: 'tech.help', first: 'Tara', last: 'Lindqvist', role: 'TECH_HELP', in: [0] },
  { account: 'ridge.admin', first: 'Rita', last: 'Vance', role: 'ENTERPRISE_ADMIN', in: [1] },
  { account: 'ridge.office', first: 'Owen', last: 'Pratt', role: 'ADMIN', in: [1] },
  { account: 'ridge.member', first: 'Maya', last: 'Fernandes', role: 'ENTERPRISE_END_USER', in: [1, 3] },
  { account: 'ridge.athlete', first: 'Arjun', last: 'Nair', role: 'ENTERPRISE_END_USER', in: [1], type: 'ATHLETES' },
  { account: 'ridge.coach', first: 'Clara', last: 'Bennett', role: 'ENTERPRISE_END_USER', in: [1], type: 'COACHES' },
  { account: 'ridge.fan', first: 'Felix', last: 'Moreau', role: 'ENTERPRISE_EXTERNAL_USER', in: [1], type: 'FAN' },
  { account: 'harbour.admin', first: 'Hanna', last: 'Keller', role: 'ENTERPRISE_ADMIN', in: [3] },
  {
    account: 'harbour.employee',
    first: 'Emil',
    last: 'Torres',
    role: 'ENTERPRISE_END_USER',
    in: [3],
    type: 'EMPLOYEE',
  },
  { account: 'demo.admin', first: 'Dana', last: 'Whitlock', role: 'ENTERPRISE_ADMIN', in: [1, 2, 3, 4] },
  { account: 'demo.user', first: 'Dev', last: 'Anand', role: 'ENTERPRISE_END_USER', in: [1, 2, 3, 4] },
];

const TYPES: readonly [name: string, text: string, hd: string, sp: string, te: string, role: string, about: string][] =
  [
    [
      'ATHLETES',
      'Athletes',
      'एथलीट',
      'Deportistas',
      'అథ్లెట్‌లు',
      'ENTERPRISE_END_USER',
      'People who compete for the enterprise',
    ],
    ['COACHES', 'Coaches', 'कोच', 'Entrenadores', 'కోచ్‌లు', 'ENTERPRISE_END_USER', 'People who train athletes and teams'],
    [
      'EMPLOYEE',
      'Employees',
      'कर्मचारी',
      'Empleados',
      'ఉద్యోగులు',
      'ENTERPRISE_END_USER',
      'People who work for the enterprise',
    ],
    [
      'FAN',
      'Fans',
      'प्रशंसक',
      'Aficionados',
      'అభిమానులు',
      'ENTERPRISE_EXTERNAL_USER',
      'People who follow teams and events',
    ],
  ];

export default [
  seed('user types', 9, async ({ add, lookup, enterprise }) => {
    for (const [user_type_name, user_type_display_name, hd, sp, te, role, description] of TYPES)
      await add(userType, {
        enterprise: enterprise(0),
        user_role: lookup('USER_ROLES', role),
        user_type_name,
        user_type_display_name,
        description,
        is_enabled: true,
        create_parent_profile: false,
        language_translations: translationsOf({ hd, sp, te }, 'user_type_display_name'),
      });
  }),
  // Other enterprises get a copy of this profile with their first guest.
  seed('guests', 11, async ({ add, lookup, enterprise }) => {
    const account = await add(userAccount, { user_account: 'guest', f_name: 'Guest', l_name: 'Visitor', email: '' });
    await add(userProfile, {
      enterprise: enterprise(0),
      user_id: account._id,
      user_account: 'guest',
      user_role: lookup('USER_ROLES', 'GUEST_USER'),
      user_types: [],
      display_name: 'Guest',
      f_name: 'Guest',
      l_name: 'Visitor',
      status: lookup('USER_STATUSES', 'ACTIVE'),
      is_enabled: true,
    });
  }),
  seed('demo accounts', 20, async ({ add, lookup, enterprise, daysFromNow, work }) => {
    const types = await work.records.find(userType);
    const createdAt = daysFromNow(-450);
    for (const person of PEOPLE) {
      const account = await add(userAccount, {
        user_account: person.account,
        f_name: person.first,
        l_name: person.last,
        email: `${person.account}@example.org`,
        is_demo: true,
        createdAt,
      } as object);
      const type = types.find((one) => one.user_type_name === person.type);
      for (const [i, enterpriseId] of person.in.entries())
        await add(userProfile, {
          enterprise: { ...enterprise(enterpriseId), default_enterprise: i === 0 } as never,
          user_id: account._id,
          user_account: person.account,
          user_role: lookup('USER_ROLES', person.role),
          user_types: type
            ? [
                {
                  user_type_id: type._id,
                  user_type_name: type.user_type_name,
                  user_type_display_name: type.user_type_display_name,
                },
              ]
            : [],
          display_name: `${person.first} ${person.last}`,
          f_name: person.first,
          l_name: person.last,
          status: lookup('USER_STATUSES', 'ACTIVE'),
          is_enabled: true,
          createdAt,
        });
    }
  }),
];
