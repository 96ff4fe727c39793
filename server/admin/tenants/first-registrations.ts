import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { enterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** The codes by which athletes and coaches join the demo enterprises. */
const REFERRAL_CODES: readonly [enterpriseId: number, athletes: string, coaches: string][] = [
  [1, 'RIDGE-ATH', 'RIDGE-COA'],
  [2, 'LAKE-ATH', 'LAKE-COA'],
  [4, 'MAPLE-ATH', 'MAPLE-COA'],
];

const INDIA = { country: 'INDIA', dial: '+91-INDIA', phone: '2025550143' };
const UNITED_STATES = { country: 'UNITED_STATES', dial: '+1-UNITED STATES', phone: '2025550143' };
const UNITED_KINGDOM = { country: 'UNITED_KINGDOM', dial: '+44-UNITED KINGDOM', phone: '1134960143' };

const APPLICANTS = [
  { name: 'Riverside Academy', short: 'Riverside', by: ['Nisha', 'Rao'], at: ['Pune', '411001', INDIA], decided: {} },
  {
    name: 'Summit High School',
    short: 'Summit',
    by: ['Paul', 'Hardy'],
    at: ['Denver', '80202', UNITED_STATES],
    decided: {},
  },
  {
    name: 'Oakfield College',
    short: 'Oakfield',
    by: ['Ines', 'Wood'],
    at: ['Leeds', 'LS1 4AP', UNITED_KINGDOM],
    decided: { is_active: true },
  },
  {
    name: 'Quick Grades School',
    short: 'Quick',
    by: ['Jo', 'Smith'],
    at: ['Nowhere', '10001', UNITED_STATES],
    decided: { is_rejected: true },
  },
] as const;

export default [
  seed('referral codes', 20, async ({ work }) => {
    const types = await work.records.find(userType);
    const idOf = (name: string) => types.find((type) => type.user_type_name === name)!._id;
    for (const [id, athletes, coaches] of REFERRAL_CODES)
      await work.records.update(enterprise, id, {
        referral_codes: [
          { user_type_id: idOf('ATHLETES'), referral_code: athletes },
          { user_type_id: idOf('COACHES'), referral_code: coaches },
        ],
      });
  }),
  seed('enterprise registrations', 21, async ({ addAll, enterprise: refOf, lookup }) => {
    await addAll(
      enterpriseRegistration,
      APPLICANTS.map(({ name, short, by: [fname, lname], at: [city, ZIP, { country, dial, phone }], decided }) => {
        const host = `${short.toLowerCase()}.example.org`;
        const contact = {
          fname,
          lname,
          email: `${fname.toLowerCase()}@${host}`,
          phone_country_code: lookup('COUNTRY_CODES', dial),
          phone,
          phone_extn: '',
        };
        return {
          enterprise: refOf(0),
          enterprise_name: name,
          short_name: short,
          website_URL: `https://${host}`,
          description: `${name} would like to bring its teams and families together.`,
          address: {
            address_line1: '1 School Lane',
            city,
            ZIP,
            country: lookup('COUNTRIES', country),
            email: `office@${host}`,
            phone_country_code: contact.phone_country_code,
            phone,
          },
          registrant: { ...contact, relationship: lookup('RELATIONSHIP_TYPES', 'EMPLOYEE') },
          contact_details: contact,
          enterprise_type: lookup('ENTERPRISE_TYPES', 'SCHOOLS'),
          enterprise_category: lookup('ENTERPRISE_CATEGORIES', 'ENTERPRISE'),
          apk_types: [lookup('APK_TYPES', 'ENTERPRISE_SPECIFIC')],
          is_active: false,
          is_rejected: false,
          ...decided,
        };
      }),
    );
  }),
];
