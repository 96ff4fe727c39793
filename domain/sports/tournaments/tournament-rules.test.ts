import { expect, it } from 'vitest';
import type { SquadMember } from '../teams/squad-member.ts';
import { starsOffered, userTypeProposed, userTypesOffered } from './star-choice.ts';
import { hasStatistics, statsRouteOf } from './stats-redirect.ts';

it.each([
  ['before its start', '09:59', false, false],
  ['while it runs', '10:01', false, true],
  ['after its end', '13:00', false, true],
  ['cancelled, until its end', '11:00', true, true],
  ['cancelled, after its end', '12:01', true, false],
])('a match has statistics %s: %s', (_case, time, is_canceled, expected) => {
  const match = { start_datetime: '2027-03-01T10:00:00.000Z', end_datetime: '2027-03-01T12:00:00.000Z', is_canceled };
  expect(hasStatistics(match, new Date(`2027-03-01T${time}:00.000Z`))).toBe(expected);
});

it.each([
  ['Fútbol americano', '/sports/americanfootballstat'],
  ['Fútbol', '/sports/soccerstat'],
  ['Soccer', '/sports/tournamenteventstat'],
])('in Spanish the sport %s has its statistics at %s', (name, route) => {
  const texts: Record<string, string> = { 'SPORTS.AMERICAN_FOOTBALL': 'Fútbol americano', 'SPORTS.SOCCER': 'Fútbol' };
  expect(statsRouteOf(name, (key) => texts[key] ?? key)).toBe(route);
});

it('offers a team’s active members by role and user type', () => {
  const role = (lookup_id: number) => ({ lookup_id, lookup_name: '' });
  const member = (f_name: string, roleId: number, user_type_id?: number, is_active = true) =>
    ({ f_name, user_role: role(roleId), user_type_id, is_active }) as SquadMember;
  const team = [
    member('Ana', 1, 7),
    member('Ben', 1, 7),
    member('Cy', 1),
    member('Di', 2, 7),
    member('Ed', 1, 8, false),
  ];
  const names = (user_type_id: number | null) =>
    starsOffered(team, { user_role: role(1), user_type_id }).map(({ f_name }) => f_name);
  expect([names(7), names(null), names(8)]).toEqual([['Ana', 'Ben'], ['Cy'], []]);
  expect(userTypesOffered(team, { user_role: role(1) })).toMatchObject([{ ID: 7 }]);
  const proposed = [1, 2].map((id) => userTypeProposed(team, { user_role: role(id) })?.user_type_id);
  expect(proposed).toEqual([undefined, 7]);
});
