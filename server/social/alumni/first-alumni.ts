import { userAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { HONOURS } from '../../../domain/social/alumni/honours.ts';
import { teacher } from '../../../domain/social/alumni/teacher.ts';
import { addressOf, DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { attributeRecord } from '../../admin/users/profile-attributes.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../groups/demo-community.ts';

interface Story {
  readonly distinctions: Readonly<Record<string, string>>;
  /** Accounts, best first. */
  readonly ranks: readonly string[];
  readonly teachers: readonly (readonly [
    name: string,
    gender: string,
    subject: string,
    street: string,
    summary: string,
  ])[];
}

const RETIRED = 'Mr Thomas Kurien';

const STORIES: Readonly<Record<number, Story>> = {
  1: {
    distinctions: {
      'amara.diallo': 'National basketball champion',
      'jonas.weber': 'Young Engineer of the Year',
      'grace.liu': 'State award for science teaching',
    },
    ranks: ['hana.sato', 'ridge.member', 'chloe.dubois', 'mateo.silva', 'ridge.athlete'],
    teachers: [
      [
        'Dr Grace Liu',
        'FEMALE',
        'Physics',
        '30 Infantry Road',
        'A former pupil who came back to run the Science Club.',
      ],
      ['Mr Daniel Reyes', 'MALE', 'Drama', '52 Queens Road', 'Directs the spring play and teaches English.'],
      ['Ms Miriam Adler', 'FEMALE', 'Music', '3 Palace Road', 'Has led the choir for twelve years.'],
      ['Coach Clara Bennett', 'FEMALE', 'Sports', '4 Vittal Mallya Road', 'Trains the basketball team.'],
      [RETIRED, 'MALE', 'Mathematics', '8 Rest House Road', 'Retired after thirty years; founded the Chess Club.'],
    ],
  },
  2: {
    distinctions: { 'sam.whitaker': 'State swimming record' },
    ranks: ['priya.raman'],
    teachers: [['Ms Ella Novak', 'FEMALE', 'Biology', '18 Temple Road', 'Looks after the school garden.']],
  },
  3: {
    distinctions: { 'ingrid.solberg': 'From apprentice to plant manager' },
    ranks: ['kofi.mensah', 'lena.hoffmann'],
    teachers: [['Mr Marco Bianchi', 'MALE', 'Welding', 'Ditmar-Koel-Straße 9', 'Trains the apprentices in Hall 3.']],
  },
  4: {
    distinctions: { 'ruth.ellison': 'Volunteer of the Year' },
    ranks: ['theo.grant'],
    teachers: [['Ms Ruth Ellison', 'FEMALE', 'Literature', '140 Bathurst Street', 'Leads the Book Circle.']],
  },
};

export default seed('alumni and teachers', 30, async (sowing) => {
  const { addAll, enterprise, lookup, work } = sowing;
  for (const demo of DEMO_ENTERPRISES) {
    const { distinctions, ranks, teachers } = STORIES[demo.id]!;
    const cast = await demoCommunity(work, demo.id);
    const office = await addressOf(demo, sowing);
    await addAll(userAttribute, [
      ...Object.entries(distinctions).map(([who, what]) =>
        attributeRecord(cast.person(who), HONOURS.DIST_ALUMNI, what),
      ),
      ...ranks.map((who, place) => attributeRecord(cast.person(who), HONOURS.RANKERS, place + 1)),
    ]);
    await addAll(
      teacher,
      teachers.map(([teacher_name, gender, subject, address_line1, summary]) => {
        const [, f_name, l_name] = teacher_name.split(' ') as [string, string, string];
        const email = `${f_name}.${l_name}@example.org`.toLowerCase();
        return {
          enterprise: enterprise(demo.id),
          teacher_name,
          f_name,
          l_name,
          summary,
          gender: lookup('GENDER', gender),
          status: lookup('TEACHER_STATUSES', teacher_name === RETIRED ? 'INACTIVE' : 'ACTIVE'),
          address: [{ ...office, address_label: 'Home', address_line1, email }],
          teacherAttributes: [{ _id: 1, attribute_name: 'SUBJECT', attribute_values: [subject] }],
        };
      }),
    );
  }
});
