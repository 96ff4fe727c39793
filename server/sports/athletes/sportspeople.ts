import { userAccount } from '../../../domain/admin/users/user-account.ts';
import {
  ageAt,
  sportspeople,
  type Sportsperson,
  type SportspersonType,
} from '../../../domain/sports/athletes/sportsperson.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { mayForUsers, PRIVATE_FIELDS, privateFields, seesWhole } from '../../admin/users/profile-privacy.ts';
import profiles from '../../admin/users/user-profiles.ts';
import type { CollectionOptions } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Filter } from '../../engine/records/hooks.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { view } from '../../engine/records/view.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

/** The people who are in an active team together with this person. */
async function teamedWith({ value: id, work: { records } }: Filter): Promise<Condition> {
  const teams = await records.find(team, {
    all: [
      { path: 'team_members.star_profile_id', is: id },
      { path: 'status.lookup_name', is: 'ACTIVE' },
    ],
  });
  const others = teams.flatMap(({ team_members }) => team_members.map(starIdOf)).filter((one) => one !== Number(id));
  return { path: '_id', is: [...new Set(others)] };
}

async function addFacts(type: SportspersonType, rows: Sportsperson[], work: Work): Promise<void> {
  const { records, now } = work;
  const people = rows.filter(({ user_types }) => user_types?.some(({ user_type_name }) => user_type_name === type));
  const accounts = await records.find(userAccount, { path: '_id', is: people.map(accountIdOf) });
  const byId = new Map(accounts.map((account) => [account._id, account]));
  for (const person of people) {
    const { height, weight, country } = person;
    const { date_of_birth, nick_name } = byId.get(accountIdOf(person)) ?? {};
    const born = date_of_birth && {
      age: ageAt(date_of_birth, now),
      ...((await seesWhole(person, work)) && { date_of_birth }),
    };
    Object.assign(person, { nick_name, facts: { height, weight, country, ...born } });
  }
}

const managesUsers = (work: Work, enterpriseId: number) => mayForUsers(work, 'VIEW', enterpriseId);

const viewOf = (type: SportspersonType) =>
  view(sportspeople[type], profiles, {
    // A child's teams play in its parent's tournaments.
    access: { fromParent: 'read' },
    follows: [team],
    filters: { ...(profiles.filters as CollectionOptions<Sportsperson>['filters']), selectedUserProfileId: teamedWith },
    async visible({ work, query }) {
      // A team may field somebody of another type, whose page opens for those who may read the profile.
      if (!query) return profiles.visible!({ work, picking: false });
      const ofType = { path: 'user_types.user_type_name', is: type };
      const asked = await enterpriseOf(work, query['enterprise.enterprise_id']);
      return (await managesUsers(work, asked.enterprise_id))
        ? ofType
        : { all: [ofType, { path: 'status.lookup_name', is: 'ACTIVE' }] };
    },
    async hidden({ work, record: person, listedIn }) {
      if (person) return privateFields(person, work);
      return (await managesUsers(work, listedIn)) ? [] : PRIVATE_FIELDS;
    },
    present: ({ records: rows, work }) => addFacts(type, rows, work),
  });

export default [viewOf('ATHLETES'), viewOf('COACHES')];
