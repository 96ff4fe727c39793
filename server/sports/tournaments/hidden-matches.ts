import { event } from '../../../domain/events/event.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Visible } from '../../engine/records/hooks.ts';
import { whereCallerCan, whereCallerIs } from '../../engine/records/where-caller.ts';
import type { Work } from '../../engine/work.ts';
import { visibleEvents } from '../../events/index.ts';

/** Unlike other events, a match is switched on again by the rights of its page, whoever organizes it. None is private. */
export const visibleMatches = async (asked: Visible): Promise<Condition> => ({
  any: [await visibleEvents(asked), await whereCallerCan(asked.work, 'TOURNAMENT_EVENTS', 'ACTIVATE')],
});

/** What belongs to a match that is switched off is for those who still see that. */
export const ofShownMatches =
  (path: string) =>
  async ({ work }: { work: Work }): Promise<Condition> => {
    const off: Condition = { path: 'is_enabled', is: false };
    const seen = await visibleMatches({ work, picking: false });
    const hidden = await work.records.ids(event, { all: [whereCallerIs(work, 'guests'), off, { not: seen }] });
    return { not: { path, is: hidden } };
  };
