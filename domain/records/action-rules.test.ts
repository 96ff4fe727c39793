import { expect, test } from 'vitest';
import { enterprise } from '../admin/tenants/enterprise.ts';
import { poll } from '../engagement/polls/poll.ts';
import { survey } from '../engagement/surveys/survey.ts';
import { event } from '../events/event.ts';
import { reservation } from '../facilities/reservations/reservation.ts';
import { reportSubmission } from '../reports/report-submission.ts';
import { isPossible } from './action-rules.ts';
import type { Actor } from './actor.ts';
import type { AnyCore } from './record-core.ts';

const ME = 7;
const member: Actor = {
  me: ME,
  role: 'ENTERPRISE_END_USER',
  enterpriseId: 3,
  now: new Date('2026-03-10T12:00:00Z'),
  can: () => true,
};
const admin = { ...member, role: 'ENTERPRISE_ADMIN' };
const withoutRights = { ...member, can: () => false };
const [BEFORE, AFTER] = ['2026-03-10T11:00:00Z', '2026-03-10T13:00:00Z'];

const by = (id: number) => ({ organizer: { user_profile_id: { _id: id } } });
const running = { start_datetime: BEFORE, end_datetime: AFTER, is_enabled: true };
const over = { ...running, end_datetime: BEFORE };
const lookup = (lookup_name: string) => ({ lookup_name });
const reserved = {
  created_by: { _id: 8 },
  reserved_by: { user_profile_id: ME },
  reservation_status: lookup('RESERVED'),
  extended_end_datetime: AFTER,
};

test.each<[string, AnyCore, object, Actor, boolean]>([
  ['my event', event, { ...running, ...by(ME) }, member, true],
  ['one that I coordinate', event, { ...running, ...by(8), coordinators: [{ user_profile_id: ME }] }, member, true],
  ["another's event", event, { ...running, ...by(8) }, member, false],
  ['an event that is over', event, { ...over, ...by(ME) }, member, false],
  ['an event that was called off', event, { ...running, ...by(ME), is_canceled: true }, member, false],
  ['my poll', poll, { ...running, ...by(ME) }, member, true],
  ["another's poll", poll, { ...running, ...by(8) }, member, false],
  ["another's poll, as an administrator", poll, { ...running, ...by(8) }, admin, true],
  ['a survey that is over', survey, { ...over, ...by(ME) }, admin, false],
  ['my reservation', reservation, reserved, member, true],
  ["another's reservation", reservation, { ...reserved, reserved_by: { user_profile_id: 8 } }, member, false],
  ["another's, as an administrator", reservation, { ...reserved, reserved_by: { user_profile_id: 8 } }, admin, true],
  ['one that I am in', reservation, { ...reserved, reservation_status: lookup('CHECKED_IN') }, member, false],
  ['one that has lapsed', reservation, { ...reserved, reservation_status: lookup('CLOSED') }, member, false],
  ['a running report', reportSubmission, { status: lookup('RUNNING') }, member, true],
  ['a running report, without the right', reportSubmission, { status: lookup('RUNNING') }, withoutRights, false],
  ['a finished report', reportSubmission, { status: lookup('COMPLETED') }, member, false],
])('calling off %s', (_what, core, record, who, expected) =>
  expect(isPossible(core, 'cancel', record, who)).toBe(expected),
);

test('what was stored without a status can be switched off, and not on', () => {
  const without = { _id: 5 };
  expect(['ACTIVATE', 'INACTIVATE'].map((name) => isPossible(enterprise, name, without, admin))).toEqual([false, true]);
});
