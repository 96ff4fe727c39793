import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { addressOf, DEMO_ENTERPRISES } from '../tenants/demo-enterprises.ts';

type Neighbour = readonly [
  name: string,
  street: string,
  hoursAway: number,
  more?: { type?: string; nick?: string; signsIn?: boolean },
];

/** By enterprise: the people around the demo accounts. Only one who has a step of their own to take can sign in. */
const COMMUNITY: Readonly<Record<number, readonly Neighbour[]>> = {
  1: [
    ['Leo Martins', '41 Lavelle Road', 1, { type: 'ATHLETES' }],
    ['Aisha Khan', '7 Museum Road', 3, { type: 'ATHLETES' }],
    ['Ben Okafor', '118 Brigade Road', 20, { type: 'ATHLETES', nick: 'Big Ben' }],
    ['Chloe Dubois', '23 Cunningham Road', 5],
    ['Mateo Silva', '9 Richmond Road', 50, { nick: 'Teo' }],
    ['Hana Sato', '64 Residency Road', 2],
    ['Isla Murray', '15 Church Street', 96],
    ['Grace Liu', '30 Infantry Road', 4, { type: 'EMPLOYEE' }],
    ['Daniel Reyes', '52 Queens Road', 26, { type: 'EMPLOYEE' }],
    ['Miriam Adler', '3 Palace Road', 8, { type: 'EMPLOYEE' }],
    ['Paula Fernandes', '86 St Marks Road', 30],
    ['Vikram Nair', '27 Millers Road', 170],
    ['Jonas Weber', '11 Kasturba Road', 400],
    ['Amara Diallo', '70 Ulsoor Road', 220],
  ],
  2: [
    ['Ella Novak', '18 Temple Road', 6, { type: 'EMPLOYEE' }],
    ['Sam Whitaker', '5 Hunsur Road', 28, { type: 'COACHES' }],
  ],
  3: [
    ['Ingrid Solberg', 'Deichstraße 14', 2, { type: 'EMPLOYEE', signsIn: true }],
    ['Marco Bianchi', 'Ditmar-Koel-Straße 9', 7, { type: 'EMPLOYEE' }],
    ['Yusuf Demir', 'Veddeler Damm 31', 1, { type: 'EMPLOYEE' }],
    ['Lena Hoffmann', 'Am Sandtorkai 48', 25, { type: 'EMPLOYEE' }],
    ['Kofi Mensah', 'Vorsetzen 22', 72, { type: 'EMPLOYEE' }],
  ],
  4: [
    ['Ruth Ellison', '140 Bathurst Street', 9, { type: 'EMPLOYEE' }],
    ['Theo Grant', '26 Niagara Street', 48],
  ],
};

export default seed('demo community', 21, async (sowing) => {
  const { add, enterprise, lookup, daysFromNow, work } = sowing;
  const types = await work.records.find(userType);
  const offices = await Promise.all(DEMO_ENTERPRISES.map((demo) => addressOf(demo, sowing)));
  for (const [place, demo] of DEMO_ENTERPRISES.entries())
    for (const [i, [name, street, hoursAway, { type, nick, signsIn } = {}]] of COMMUNITY[demo.id]!.entries()) {
      const [f_name, l_name] = name.split(' ') as [string, string];
      const user_account = `${f_name}.${l_name}`.toLowerCase();
      const email = `${user_account}@example.org`;
      const phone = `${demo.address.phone.slice(0, -2)}${20 + i}`;
      const createdAt = daysFromNow(-420 + i * 17);
      const account = await add(userAccount, {
        user_account,
        f_name,
        l_name,
        nick_name: nick,
        email,
        createdAt,
        last_active: daysFromNow(-hoursAway / 24),
        ...(signsIn && { is_demo: true }),
      });
      await add(userProfile, {
        enterprise: enterprise(demo.id),
        user_id: account._id,
        user_account,
        user_role: lookup('USER_ROLES', 'ENTERPRISE_END_USER'),
        user_types: types
          .filter(({ user_type_name }) => user_type_name === type)
          .map(({ _id, user_type_name, user_type_display_name }) => ({
            user_type_id: _id,
            user_type_name,
            user_type_display_name,
          })),
        display_name: name,
        f_name,
        l_name,
        address: [{ ...offices[place]!, address_label: 'Home', address_line1: street, email, phone }],
        status: lookup('USER_STATUSES', 'ACTIVE'),
        is_enabled: true,
        createdAt,
      });
    }
});
