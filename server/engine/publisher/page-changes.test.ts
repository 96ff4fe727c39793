/*
 * Takes `PageChanges` through one life on a fake clock: notes before the start, debounced telling,
 * a clock that goes backwards, and the flush at the stop. The steps build on each other, since
 * they share one instance and its dates.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { team } from '../../../domain/sports/teams/team.ts';
import { page } from '../pages/page.ts';
import { PageChanges } from './page-changes.ts';
import { EVERY_ENTERPRISE } from './publisher.ts';

const pages = (['EVENTS', 'GROUPS'] as const).map((name) =>
  page(name, {
    names: { en: name },
    application: 'CORE',
    tables: name === 'EVENTS' ? ['events', 'registrations'] : ['groups'],
    access: {},
  }),
);
const matches = { core: { path: 'events', display: '', page: 'TOURNAMENT_EVENTS' }, follows: [team] } as const;
const written = (collection: string, ...owners: number[]) => new Map([[collection, new Set(owners)]]);

// The clock must be set before `PageChanges` is made, which takes its starting date from it.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-01-01T00:00:00Z') }));

test('changes of a page are dated by enterprise and told together, two seconds later', async () => {
  const tell = vi.fn(async () => undefined);
  const changes = new PageChanges(pages, [matches], tell);
  // Not started yet, so this note leaves no date and nobody to tell.
  changes.note(written('events', 1));
  changes.start();
  vi.setSystemTime(new Date('2026-01-02T00:00:00Z'));
  changes.note(written('registrations', 1));
  changes.note(written('events', 2, 1));
  // No page shows this collection, so enterprise 3 keeps the starting date and isn't told.
  changes.note(written('sessions', 3));
  await vi.advanceTimersByTimeAsync(2500);
  expect(tell.mock.calls).toEqual([[[1, 2]]]);
  expect([1, 2, 3].map((id) => changes.lastOf('EVENTS', id).slice(0, 10))).toEqual([
    '2026-01-02',
    '2026-01-02',
    '2026-01-01',
  ]);
  expect(changes.lastOf('GROUPS', 1).slice(0, 10)).toBe('2026-01-01');
  // What a page lists is its own, whichever tables it names.
  expect(changes.lastOf('TOURNAMENT_EVENTS', 2)).toBe(changes.lastOf('EVENTS', 2));
  // `matches` follows the teams, so they date its page as well. Enterprise 3 now waits to be told.
  changes.note(written('teams', 3));
  expect(changes.lastOf('TOURNAMENT_EVENTS', 3).slice(0, 10)).toBe('2026-01-02');

  vi.setSystemTime(new Date('2026-01-03T00:00:00Z'));
  changes.note(written('groups', EVERY_ENTERPRISE));
  const before = changes.lastOf('GROUPS', 7);
  expect(before.slice(0, 10)).toBe('2026-01-03');
  // With the clock set back, the next date is the latest one plus a millisecond: 00:00:00.001 on 3
  // January.
  vi.setSystemTime(new Date('2025-12-24T00:00:00Z'));
  changes.note(written('groups', EVERY_ENTERPRISE));
  expect(changes.lastOf('GROUPS', 7) > before).toBe(true);
  await changes.stop();
  // The stop tells at once what was still waiting, and clears the timer, so the five seconds after
  // it bring no third call.
  expect(tell).toHaveBeenLastCalledWith([3, EVERY_ENTERPRISE]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(tell).toHaveBeenCalledTimes(2);
});
