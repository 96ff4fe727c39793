import type { EventMemberStatus } from '../../domain/events/event-registration.ts';
import { event } from '../../domain/events/event.ts';
import type { Condition } from '../engine/records/conditions.ts';
import type { Visible } from '../engine/records/hooks.ts';
import { whereCallerIs, whereCallerOversees } from '../engine/records/where-caller.ts';
import type { Work } from '../engine/work.ts';
import { eventIdsOf, ofEvent, ofPerson, ownRegistrations, wasPutOut, withStatus } from './own-registrations.ts';

/** Only members make events: an organizer who is a fan now has left. */
export const managedByCaller = (work: Work): Condition => ({
  any: [
    { all: [whereCallerIs(work, 'members'), { path: 'organizer.user_profile_id', is: work.caller.profileId }] },
    { path: 'coordinators.user_profile_id', is: work.caller.profileId },
  ],
});

/** The events that the caller has to do with, but for those that somebody else has put them out of. */
const involvedIn = async (work: Work): Promise<number[]> =>
  (await ownRegistrations(work)).filter((own) => !wasPutOut(own)).map(({ event: { event_id } }) => event_id);

export const isPublic: Condition = { path: 'privacy_type.lookup_name', is: 'PUBLIC' };
const isOpenTo = ({ caller }: Work): Condition => ({ not: { path: 'closed_to', is: caller.profileId } });

/**
 * Public events are everybody's to see, private ones their own people's and those administrators' who may edit events. One that
 * is switched off is its managers' and the office's.
 */
export async function visibleEvents({ work }: Visible): Promise<Condition> {
  const isOn: Condition = { path: 'is_enabled', is: true };
  const own: Condition = { any: [{ all: [isOn, { path: '_id', is: await involvedIn(work) }] }, managedByCaller(work)] };
  return {
    any: [
      { all: [isOn, isPublic] },
      { all: [own, isOpenTo(work)] },
      { all: [isPublic, await whereCallerOversees(work, 'EVENTS', 'VIEW')] },
      await whereCallerOversees(work, 'EVENTS', 'EDIT'),
    ],
  };
}

/**
 * People see their own registrations, and members those of an event that they take part in. Who is blocked is known to those who
 * run it.
 */
export async function visibleRegistrations(work: Work): Promise<Condition> {
  const { caller, records } = work;
  const managed = await records.find(event, {
    all: [{ path: 'enterprise.enterprise_id', is: [...caller.enterprises] }, managedByCaller(work), isOpenTo(work)],
  });
  const edits = await whereCallerOversees(work, 'EVENTS', 'EDIT');
  // Administrators who may only look see who goes to public events.
  const looks: Condition = { all: [await whereCallerOversees(work, 'EVENTS', 'VIEW'), { not: edits }] };
  const closed = await records.ids(event, { all: [looks, { not: isPublic }] });
  const attended = { all: [{ path: '_id', is: await eventIdsOf(work, 'is_active') }, isOpenTo(work)] };
  return {
    any: [
      ofPerson(caller.profileId),
      ofEvent(managed.map(({ _id }) => _id)),
      {
        all: [
          whereCallerIs(work, 'members'),
          ofEvent(await records.ids(event, attended)),
          { not: withStatus('is_blocked') },
        ],
      },
      edits,
      { all: [looks, { not: ofEvent(closed) }] },
    ],
  };
}

const upcoming = ({ now }: Work): Condition => ({
  all: [
    { path: 'end_datetime', from: now.toISOString() },
    { path: 'is_enabled', is: true },
    { path: 'is_canceled', is: false },
  ],
});

/** ACTIVE is what is to come or running; with `own` it is the first tab of the list instead, past events included. */
export async function eventsWithStatus(status: string, work: Work, own: boolean): Promise<Condition> {
  const registered = async (...statuses: EventMemberStatus[]) => ({
    path: '_id',
    is: await eventIdsOf(work, ...statuses),
  });
  if (status === 'INVITED') return { all: [upcoming(work), await registered('is_invited')] };
  if (status === 'REQUESTED') return registered('is_requested');
  if (status === 'OTHERS')
    return { not: { any: [managedByCaller(work), await registered('is_active', 'is_invited', 'is_requested')] } };
  return own ? { any: [managedByCaller(work), await registered('is_active', 'is_invited')] } : upcoming(work);
}
