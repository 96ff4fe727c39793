import { expect, test } from 'vitest';
import type { CallParticipant, ParticipantStatus } from './call-record.ts';
import { callDuration, calleeNames, callStatusOf, roomNameOf, withStatus } from './call-rules.ts';

const START = '2026-03-01T10:00:00.900Z';
const NOW = new Date('2026-03-01T10:02:00Z');

test.each([
  ['2026-03-01T11:05:09.100Z', '1h5m9s'],
  ['2026-03-02T12:00:00.000Z', '2h0m0s'],
  ['2026-03-02T10:00:30.000Z', '0h0m30s'],
  [undefined, '0h2m0s'],
])('a call that ends at %s lasts %s', (end, text) => expect(callDuration(START, end, NOW)).toBe(text));

test.each([
  [1, undefined],
  [2, 'P1 Q1, P2 Q2'],
  [3, 'P1 Q1, P2 Q2 and 1 Others'],
])('%i callees are named %s', (length, names) =>
  expect(calleeNames(Array.from({ length }, (_, i) => ({ f_name: `P${i + 1}`, l_name: `Q${i + 1}` })))).toBe(names),
);

test('blanks in a room name become dashes', () => expect(roomNameOf('team sync\tday')).toBe('team-sync-day'));

const after = (steps: string): CallParticipant =>
  (steps.split(' ') as ParticipantStatus[]).reduce<CallParticipant>((one, status) => withStatus(one, status, NOW), {
    user_profile_id: { _id: 1, f_name: '', l_name: '' },
    participant_status: 'LEFT',
    status: 'ACTIVE',
  });

test.each([
  ['JOINED', 'ADDED', 'ACTIVE'],
  ['JOINED', 'ADDED REJECTED', 'NOT_AVAILABLE'],
  ['JOINED LEFT', 'ADDED', 'NOT_AVAILABLE'],
  ['JOINED LEFT', 'ADDED JOINED NOT_AVAILABLE', 'ACTIVE'],
  ['JOINED LEFT', 'ADDED JOINED LEFT', 'COMPLETED'],
])('with a caller who is %s and a callee who is %s, the call is %s', (caller, callee, status) =>
  expect(callStatusOf([after(caller), after(callee)])).toBe(status),
);
