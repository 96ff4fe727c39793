import { expect, it } from 'vitest';
import { callRoomIn, targetOf } from './notification-targets.ts';

const about = (page_name: string, page_display_name = '', object_name = '') => ({
  object: { object_type: { page_id: 1, page_name, page_display_name }, object_id: 7, object_name },
});

it.each([
  ['EVENTS', 'Eventos', '/events/events/7/mobileview'],
  ['OTHER', 'Surveys', '/surveys/surveys/7/mobileview'],
  ['DONATE_PROJECTS', '', '/donateprojects/donateprojects/7/mobileview'],
  ['POST', '', '/posts/7/view'],
  ['LOOKUP_CODES', 'Lookup codes', undefined],
])('%s named "%s" opens %s', (page, displayName, target) => expect(targetOf(about(page, displayName))).toBe(target));

it.each([
  ['CALL', 'Choir:k3Tz:Maya', 'k3Tz'],
  ['CALL', 'Choir:k3Tz', 'k3Tz'],
  ['CALL', 'Choir', undefined],
  ['UPDATE', 'Rehearsal: part two', undefined],
])('a notification of type %s about "%s" has the call room %s', (lookup_name, name, room) =>
  expect(callRoomIn({ ...about('CALL_RECORD', '', name), notification_type: { lookup_id: 1, lookup_name } })).toBe(
    room,
  ),
);
