import { eventRegistration } from '../../domain/events/event-registration.ts';
import { FIRST_PAST_ORDER, listOrderOf } from '../../domain/events/event-rules.ts';
import { event } from '../../domain/events/event.ts';
import { groupMember } from '../../domain/social/groups/group-member.ts';
import { job } from '../engine/jobs/job.ts';
import { collection } from '../engine/records/collection.ts';
import { seed } from '../engine/seeds/seed.ts';
import { isPutOut } from '../social/index.ts';
import { eventActions } from './event-actions.ts';
import { followMembership } from './event-groups.ts';
import { managerIdsOf } from './event-managers.ts';
import { followPerson } from './event-notices.ts';
import { eventReads } from './event-people.ts';
import { addOwnRegistrations, presentEvents } from './event-replies.ts';
import { afterEventWrite, completeEvent, withEnd } from './event-writes.ts';
import { eventsOfProfile } from './profile-events.ts';
import { eventsWithStatus, isPublic, visibleEvents } from './visible-events.ts';

export const events = collection(event, {
  access: { remove: 'nobody' },
  attributes: [{ changed: 'eventAttributes', added: 'newEventAttributes' }],
  follows: [eventRegistration],
  unsearchable: ['event_url', 'closed_to'],
  sort: 'list_order$1',
  filters: {
    myProfile: eventsOfProfile,
    withoutMatches: () => ({ not: { path: 'tournament.tournament_name', contains: '' } }),
    status: ({ value: status, work, request: { query } }) => eventsWithStatus(status, work, query['own'] === 'true'),
  },
  visible: visibleEvents,
  adapt: withEnd,
  beforeWrite: completeEvent,
  afterWrite: afterEventWrite,
  async otherWritten(written) {
    await followPerson(written);
    await followMembership(written);
  },
  forRules: addOwnRegistrations,
  present: presentEvents,
  actions: eventActions,
  reads: eventReads,
});

export default [
  events,
  // Earlier versions left the events of a group to those who were put out of it.
  seed('events of people who were put out', 18, async ({ work }) => {
    const is = (await work.records.find(event, { not: isPublic })).flatMap(managerIdsOf);
    const theirs = { path: 'user_profile.user_profile_id', is: [...new Set(is)] };
    for (const record of await work.records.find(groupMember, { all: [{ path: 'removed_at', from: '0' }, theirs] }))
      if (isPutOut(record)) await followMembership({ record, core: groupMember, work });
  }),
  job('move ended events down the list', 60, (server) =>
    server.write(server.itself, async ({ records, now }) => {
      const ended = await records.find(event, {
        all: [
          { path: 'list_order', to: FIRST_PAST_ORDER },
          { path: 'end_datetime', to: now.toISOString() },
        ],
      });
      for (const one of ended) await records.updateQuietly(event, one._id, { list_order: listOrderOf(one, now) });
    }),
  ),
];
