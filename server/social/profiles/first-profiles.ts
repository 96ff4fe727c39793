import { attributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import { userAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { starProfile } from '../../../domain/social/profiles/star-profile.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { codeInWords } from '../../../domain/records/phone-list-lines.ts';
import { addressOf, DEMO_ENTERPRISES, preferencesOf } from '../../admin/tenants/demo-enterprises.ts';
import { attributeRecord } from '../../admin/users/profile-attributes.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../groups/demo-community.ts';

type Details = readonly [account: string, sports: readonly string[], street?: string, house?: string];

const RIDGE_PEOPLE: readonly Details[] = [
  ['ridge.member', ['BASKETBALL', 'SOCCER'], '86 St Marks Road', 'Nilgiri'],
  ['ridge.athlete', ['BASKETBALL', 'CRICKET'], '27 Millers Road', 'Aravalli'],
  ['ridge.coach', ['BASKETBALL'], '4 Vittal Mallya Road'],
  ['ridge.fan', ['BASKETBALL'], '19 Cubbon Road'],
  ['leo.martins', ['BASKETBALL']],
  ['aisha.khan', ['SOCCER', 'BASKETBALL']],
  ['ben.okafor', ['BASKETBALL']],
];

type FirstStar = readonly [
  name: string,
  knownAs: string,
  gender: string,
  born: string,
  sport: string,
  further?: string,
];

const STARS: Readonly<Record<number, readonly FirstStar[]>> = {
  1: [
    ['Amara Diallo', 'The Comet', 'FEMALE', '2001-04-17', 'Basketball', 'Amara Diallo Summer Camp'],
    ['Jonas Weber', 'The Wall', 'MALE', '1999-11-02', 'Soccer'],
    ['Kavya Rao', 'Kav', 'FEMALE', '1996-07-23', 'Cricket', 'Kavya Rao Foundation'],
    ['Victor Almeida', 'Vic', 'MALE', '1984-01-30', 'Golf'],
  ],
  2: [['Nisha Gowda', 'The Dolphin', 'FEMALE', '2002-09-12', 'Swimming']],
  3: [['Henrik Boe', 'The Crane', 'MALE', '1990-03-08', 'Soccer']],
  4: [['June Tremblay', 'JT', 'FEMALE', '1998-06-05', 'Softball']],
};
const RETIRED = 'Victor Almeida';

export default [
  seed('profile details', 30, async (sowing) => {
    const { add, addAll, enterprise, lookup, work } = sowing;
    const cast = await demoCommunity(work, 1);
    const sports = await work.records.find(sport);
    const office = await addressOf(DEMO_ENTERPRISES[0]!, sowing);
    const text = (page: string, attribute_name: string, attribute_display_name: string) => ({
      enterprise: enterprise(1),
      page_name: { page_id: pageIdOf(page as never), page_name: page, page_display_name: codeInWords(page) as string },
      attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
      attribute_name,
      attribute_display_name,
      sequence_order: 1,
      is_enabled: true,
      is_mandatory: false,
      is_field_level_attribute: false,
    });
    await addAll(attributeDefinition, [
      text('USERS', 'HOUSE', 'House'),
      text('STAR', 'KNOWN_FOR', 'Known for'),
      text('STAR_PROFILES', 'KNOWN_FOR', 'Known for'),
      text('TEACHERS', 'SUBJECT', 'Subject'),
    ]);
    for (const [account, names, street, house] of RIDGE_PEOPLE) {
      const profile = cast.person(account);
      const home = { ...office, address_label: 'Home', address_line1: street!, email: `${account}@example.org` };
      await work.records.updateQuietly(userProfile, profile._id, {
        sports: names.map((sport_name) => ({
          sport_id: sports.find((one) => one.sport_name === sport_name)!._id,
          sport_name,
        })),
        ...(street && !profile.address && { address: [home] }),
      });
      if (house) await add(userAttribute, attributeRecord(profile, 'HOUSE', house));
    }
  }),
  seed('stars', 30, async ({ add, enterprise, lookup }) => {
    for (const demo of DEMO_ENTERPRISES)
      for (const [i, [full_name, popular_name, gender, born, knownFor, further]] of STARS[demo.id]!.entries()) {
        const [f_name, l_name] = full_name.split(' ') as [string, string];
        const common = {
          enterprise: enterprise(demo.id),
          full_name,
          status: lookup('STAR_PROFILE_STATUSES', full_name === RETIRED ? 'INACTIVE' : 'ACTIVE'),
          ...(full_name === RETIRED && { reason_inactivate: lookup('REASONS_STAR_PROFILE_INACTIVATE', 'OWN_REQUEST') }),
        };
        const person = { f_name, l_name, popular_name, gender: lookup('GENDER', gender) };
        const { _id: star_id } = await add(star, { ...common, ...person, date_of_birth: `${born}T00:00:00.000Z` });
        for (const display_name of further ? [full_name, further] : [full_name])
          await add(starProfile, {
            ...common,
            star_id,
            display_name,
            is_first: display_name === full_name,
            email: `${display_name.toLowerCase().replaceAll(' ', '.')}@example.org`,
            mobile_country_code: lookup('COUNTRY_CODES', demo.address.dial),
            mobile_number: `${demo.address.phone.slice(0, -2)}${70 + i}`.padEnd(10, '0'),
            preferences: preferencesOf(demo, lookup),
            starAttributes: [{ _id: 1, attribute_name: 'KNOWN_FOR', attribute_values: [knownFor] }],
          });
      }
  }),
];
