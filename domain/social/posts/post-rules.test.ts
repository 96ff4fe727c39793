import { expect, it } from 'vitest';
import { caughtUp, cursorOf, withPosts } from './feed-rows.ts';
import { eventOffer, isHighlightedToday, isRunning, type HighlightEntry } from './highlights.ts';
import { uploadName } from './post-texts.ts';

const NOW = new Date('2026-05-10T02:00:00Z');

it.each([
  [`${'a'.repeat(46)}.jpg`, `${'a'.repeat(46)}.jpg`],
  [`${'a'.repeat(60)}.jpg`, `${'a'.repeat(34)}.jpg`],
  [`${'a'.repeat(60)}.b.c`, `${'a'.repeat(34)}.b`],
  ['a'.repeat(60), 'a'.repeat(34)],
  ['', 'postImage'],
])('sends the file %s as %s', (name, sent) => expect(uploadName(name)).toBe(sent));

const row = (_id: number, day = _id) => ({ _id, updatedTime: `2026-05-0${day}` });
const page = (ids: number[], hasMore = true) => ({ rows: ids.map((id) => row(id)), hasMore });

it('holds a post once, and goes on behind all posts of the last time', () => {
  const rows = withPosts([row(3), row(1)], [row(2, 1), row(3)]);
  expect(rows.map(({ _id }) => _id)).toEqual([3, 2, 1]);
  expect(cursorOf(rows)).toEqual({ until: '2026-05-01', except: '2,1' });
});

it.each([
  ['keeps older posts and drops deleted ones', page([7, 5, 3]), page([7, 5, 3, 2, 1], false)],
  ['starts over where a gap may lie', page([9, 8, 7]), page([9, 8, 7])],
  ['takes a complete feed as it is', page([5, 4], false), page([5, 4], false)],
])('catching up %s', (_, first, result) => expect(caughtUp(page([5, 4, 3, 2, 1], false), first)).toEqual(result));

it.each([
  ['2026-05-01', '2026-05-10', true, 0, true],
  ['2026-05-01', '2026-05-09', true, 0, false],
  ['2026-05-01', '2026-05-09', true, -300, true],
  ['2026-05-11', '2026-05-20', true, 0, false],
  ['2026-05-10T23:00:00Z', '2026-05-20', true, 0, true],
  ['2026-05-01', '2026-05-20', false, 0, false],
])(
  'a highlight from %s to %s, enabled %s, at offset %i: %s',
  (start_datetime, close_datetime, enabled, offset, shown) =>
    expect(isHighlightedToday({ start_datetime, close_datetime, enabled } as HighlightEntry, NOW, offset)).toBe(shown),
);

it.each([
  ['ACTIVE', 'PUBLIC', undefined, 'register'],
  ['ACTIVE', 'PRIVATE', undefined, 'view'],
  ['ACTIVE', 'PUBLIC', 'INVITED', 'accept'],
  ['ACTIVE', 'PUBLIC', 'ACTIVE', 'view'],
  ['ACTIVE', 'PUBLIC', 'REQUESTED', undefined],
  ['CLOSED', 'PUBLIC', undefined, undefined],
  ['CANCELLED', 'PUBLIC', 'ACTIVE', undefined],
])('a highlighted %s %s event with the registration %s offers %s', (status, privacy, own, offer) => {
  const eventRegistrations = own ? [{ registration_status: { lookup_name: own } }] : [];
  const event = { _id: 1, event_name: '', start_datetime: '', eventRegistrations };
  expect(eventOffer({ ...event, status: { lookup_name: status }, privacy_type: { lookup_name: privacy } })).toBe(offer);
});

it.each([
  [{}, true],
  [{ start_datetime: NOW.toISOString() }, true],
  [{ end_datetime: NOW.toISOString() }, false],
  [{ start_datetime: '2026-05-11' }, false],
  [{ is_canceled: true }, false],
  [{ is_enabled: false }, false],
])('a poll or survey with %o is highlighted: %s', (differences, shown) =>
  expect(isRunning({ start_datetime: '2026-05-01', end_datetime: '2026-06-01', ...differences }, NOW)).toBe(shown),
);
