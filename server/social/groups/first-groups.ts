import { attributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { EVERYONE_GROUP_NAME, group, type Group } from '../../../domain/social/groups/group.ts';
import type { MembershipStatus } from '../../../domain/social/groups/membership-statuses.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../../admin/tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../../admin/tenants/scenes.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { GUEST_ROLE } from '../../engine/session/caller.ts';
import { named } from './enrolment.ts';

/** People are named by their accounts, with blanks between them. */
interface FirstGroup extends Partial<Record<MembershipStatus, string>> {
  readonly name: string;
  readonly about: string;
  /** The organizer, then the coordinators. */
  readonly runBy: string;
  readonly scene?: Scene;
  readonly meetsIn?: string;
  readonly type?: 'PRIVATE';
  readonly status?: 'INACTIVE';
  readonly more?: Partial<Group>;
}

const GROUPS: Readonly<Record<number, readonly FirstGroup[]>> = {
  1: [
    {
      name: 'Basketball',
      about: 'Training times, lifts to away games and everything else about the under-16s and under-18s.',
      runBy: 'ridge.coach ridge.athlete',
      meetsIn: 'Sports hall',
      scene: 'match',
      is_active: 'ridge.member ridge.admin demo.user leo.martins aisha.khan ben.okafor wes.carter',
      is_requested: 'noor.haddad mateo.silva',
      is_invited: 'hana.sato',
      is_rejected: 'isla.murray',
      is_blocked: 'jonas.weber',
    },
    {
      name: 'Class of 2027',
      about: 'Timetables, exam dates and the plans for our last year.',
      runBy: 'daniel.reyes ridge.member',
      scene: 'calendar',
      more: { is_mandatory: true },
      is_active:
        'ridge.athlete demo.user leo.martins aisha.khan ben.okafor chloe.dubois mateo.silva hana.sato isla.murray noor.haddad',
    },
    {
      name: "Parents' Circle",
      about: 'News from the office for parents and guardians.',
      runBy: 'ridge.admin ridge.office paula.fernandes',
      scene: 'fair',
      more: { messages_broadcasting: true },
      is_active: 'vikram.nair demo.admin tomas.lindgren',
      is_requested: 'amara.diallo',
    },
    {
      name: 'Science Club',
      about: 'Thursdays in lab 2. This term we are building a weather station for the roof.',
      runBy: 'ridge.member grace.liu',
      meetsIn: 'Lab 2',
      scene: 'workshop',
      is_active: 'hana.sato mateo.silva noor.haddad demo.admin',
      is_requested: 'ben.okafor chloe.dubois',
      is_invited: 'ridge.athlete',
      is_rejected: 'leo.martins',
    },
    {
      name: 'Drama Society',
      about: 'On stage and behind it. Rehearsals for the spring play have begun.',
      runBy: 'miriam.adler chloe.dubois',
      scene: 'people',
      is_active: 'isla.murray mateo.silva aisha.khan',
      is_invited: 'ridge.member ridge.admin demo.user',
    },
    {
      name: 'Staff Room',
      about: 'Cover lessons, meetings and who has the key to the minibus.',
      runBy: 'ridge.admin ridge.office',
      type: 'PRIVATE',
      is_active: 'ridge.coach grace.liu daniel.reyes miriam.adler demo.admin',
      is_invited: 'tomas.lindgren',
    },
    {
      name: 'Alumni',
      about: 'Once Ridge, always Ridge: reunions, mentoring and news from former pupils.',
      runBy: 'amara.diallo',
      scene: 'trophy',
      is_active: 'jonas.weber ridge.coach ridge.admin',
    },
    {
      name: 'Chess Club',
      about: 'Lunchtime games in the library. Beginners are welcome.',
      runBy: 'daniel.reyes',
      scene: 'books',
      is_active: 'hana.sato ben.okafor wes.carter',
      is_requested: 'ridge.member',
    },
    {
      name: 'Choir',
      about: 'We sing on Tuesdays after school. No audition needed.',
      runBy: 'miriam.adler',
      is_active: 'chloe.dubois isla.murray paula.fernandes',
    },
    {
      name: 'Summer Fair Helpers',
      about: 'Stalls, cakes and clearing up. We start again in April.',
      runBy: 'ridge.admin',
      status: 'INACTIVE',
      is_active: 'paula.fernandes vikram.nair',
    },
  ],
  2: [
    {
      name: 'Garden Club',
      about: 'We look after the beds by the boathouse.',
      runBy: 'ella.novak demo.admin',
      scene: 'fair',
      is_active: 'priya.raman demo.user',
    },
    {
      name: 'Swim Team',
      about: 'Early lengths on Mondays and Fridays.',
      runBy: 'sam.whitaker',
      scene: 'trophy',
      is_active: 'priya.raman',
      is_invited: 'demo.user',
    },
  ],
  3: [
    {
      name: 'Hall 3',
      about: 'Shifts, handovers and the state of the gear units.',
      runBy: 'ingrid.solberg harbour.employee',
      scene: 'workshop',
      more: { is_mandatory: true },
      is_active: 'marco.bianchi yusuf.demir kofi.mensah harbour.admin demo.user',
    },
    {
      name: 'Safety Committee',
      about: 'Inspections, near misses and what we learn from them.',
      runBy: 'harbour.admin lena.hoffmann',
      scene: 'quay',
      more: { messages_broadcasting: true },
      is_active: 'ingrid.solberg yusuf.demir demo.admin',
      is_requested: 'kofi.mensah',
      is_invited: 'harbour.employee',
    },
    {
      name: 'Running Club',
      about: 'Five kilometres along the river, every Wednesday after the early shift.',
      runBy: 'marco.bianchi',
      scene: 'track',
      is_active: 'lena.hoffmann harbour.employee ridge.member',
    },
    {
      name: 'Management',
      about: 'Orders, budgets and staffing.',
      runBy: 'harbour.admin',
      type: 'PRIVATE',
      is_active: 'ingrid.solberg demo.admin',
    },
  ],
  4: [
    {
      name: 'Volunteers',
      about: 'Helping hands for trips, lunches and the crossing patrol.',
      runBy: 'demo.admin ruth.ellison',
      scene: 'fair',
      is_active: 'theo.grant demo.user',
    },
    {
      name: 'Book Circle',
      about: 'One book a month, and tea to go with it.',
      runBy: 'ruth.ellison',
      scene: 'books',
      is_active: 'theo.grant',
    },
  ],
};

const STATUSES = ['is_active', 'is_requested', 'is_invited', 'is_rejected', 'is_blocked'] as const;

export default seed('groups', 24, async ({ work, add, addAll, enterprise, lookup, daysFromNow }) => {
  const profiles = await work.records.find(userProfile, { not: { path: 'user_role.lookup_name', is: GUEST_ROLE } });
  await add(attributeDefinition, {
    enterprise: enterprise(1),
    page_name: { page_id: pageIdOf('GROUP'), page_name: 'GROUP', page_display_name: 'Groups' },
    attribute_name: 'MEETING_PLACE',
    attribute_display_name: 'Meeting place',
    attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
    attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
    sequence_order: 1,
    is_enabled: true,
    is_mandatory: false,
    is_field_level_attribute: false,
  });
  const members = [];
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const people = profiles.filter((one) => one.enterprise.enterprise_id === demo.id);
    const called = (accounts = '') =>
      (accounts.match(/\S+/g) ?? []).map((name) => named(people.find(({ user_account }) => user_account === name)!));
    const everyone: FirstGroup = {
      name: EVERYONE_GROUP_NAME,
      about: `Everybody at ${demo.name}.`,
      runBy: people.find(({ user_role }) => user_role.lookup_name.endsWith('_ADMIN'))!.user_account,
      scene: 'people',
      more: { is_everyone: true, is_mandatory: true },
      is_active: people.map(({ user_account }) => user_account).join(' '),
    };
    for (const [i, first] of [everyone, ...(GROUPS[demo.id] ?? [])].entries()) {
      const [organizer, ...coordinators] = called(first.runBy);
      const picture = first.scene && (await keepScene(work, group, demo, first.scene));
      const age = 400 - i * 30;
      const { _id, group_name } = await add(group, {
        enterprise: enterprise(demo.id),
        group_name: first.name,
        description: first.about,
        privacy_type: lookup('GROUP_TYPES', first.type ?? 'PUBLIC'),
        group_status: lookup('GROUP_STATUSES', first.status ?? 'ACTIVE'),
        organizer,
        coordinators,
        is_mandatory: false,
        messages_broadcasting: false,
        group_image_path: picture?.folder,
        group_image_name: picture?.file,
        attributes: first.meetsIn
          ? [{ _id: 1, attribute_name: 'MEETING_PLACE', attribute_values: [first.meetsIn] }]
          : [],
        createdAt: daysFromNow(-age),
        ...first.more,
      });
      const accounts = { ...first, is_active: [...new Set(`${first.runBy} ${first.is_active}`.split(' '))].join(' ') };
      for (const membership_status of STATUSES)
        for (const [place, user_profile] of called(accounts[membership_status]).entries())
          members.push({
            enterprise: enterprise(demo.id),
            group: { group_id: _id, group_name },
            user_profile,
            membership_status,
            joined_at: membership_status === 'is_active' ? daysFromNow(place * 2 - age) : undefined,
          });
    }
  }
  await addAll(groupMember, members);
});
