import { number, list, type ValuesOf } from '../../domain/records/fields.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { EVENT_REFUSALS, fullText, isSeatLimitExceeded, seatsLeft } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { missing, notFound, Refusal } from '../engine/http/refusal.ts';
import { checkRules } from '../engine/records/action-rules.ts';
import { findReadable } from '../engine/records/read-records.ts';
import type { Work } from '../engine/work.ts';
import { named } from '../social/index.ts';
import { memberIdOf, tell } from './event-notices.ts';
import { invitable } from './event-people.ts';
import { callerAsPerson, newRegistration, ofEvent, ofPerson } from './own-registrations.ts';

const MOST_INVITED = 1000;
function full(held: Event): Refusal {
  const count = seatsLeft(held);
  const text = count ? 'EVENTS.SEATS_LEFT' : fullText(held);
  return new Refusal(409, 'Too few seats are left', { code: String(EVENT_REFUSALS.FULL), text, values: { count } });
}

/** What requests for seats take. */
export const EVENT = { 'event.event_id': number({ required: true }) };
export const INVITATION = { ...EVENT, invitedMembers: list({ required: true }) };

/** Locked, so that its last seat is given once. */
export async function holdEvent(work: Work, id: number): Promise<Event> {
  if (!(await work.records.hold(event, id))) throw notFound();
  return (await findReadable(work.server.collection(event.path)!, id, work)) as Event;
}

export async function requestSeat(work: Work, held: Event): Promise<EventRegistration> {
  await checkRules(event, ['REQUEST'], held, work);
  if (isSeatLimitExceeded(held)) throw full(held);
  return work.records.insert(eventRegistration, newRegistration(held, callerAsPerson(work), 'is_requested'));
}

/** Invites all or none. People who are registered already are passed over, and a cancelled one has a seat. */
export async function invite(
  work: Work,
  { event: of, invitedMembers: members = [] }: ValuesOf<typeof INVITATION>,
): Promise<{ invited: number[] }> {
  if (members.length > MOST_INVITED) throw missing('invitedMembers');
  const ids = members.map((one) => Number(valueAt(one, 'user_profile_id')));
  const earlier = await work.records.find(eventRegistration, { all: [ofEvent(of!.event_id!), ofPerson(ids)] });
  await Promise.all(earlier.map(({ _id }) => work.records.hold(eventRegistration, _id)));
  const held = await holdEvent(work, of!.event_id!);
  await checkRules(event, ['INVITE'], held, work);
  const people = await invitable(work, held, { path: '_id', is: ids });
  const earlierIds = new Map(earlier.map((one) => [memberIdOf(one), one._id]));
  const added = people.filter(({ _id }) => !earlierIds.has(_id));
  if (added.length > seatsLeft(held)) throw full(held);
  const asInvited = (person: (typeof people)[number]) => newRegistration(held, named(person), 'is_invited');
  const again = people.filter(({ _id }) => earlierIds.has(_id));
  const changes = new Map(again.map((person) => [earlierIds.get(person._id)!, asInvited(person)]));
  await work.records.updateAll(eventRegistration, changes);
  const newIds = await work.records.nextIds(added.length);
  await work.records.insertAll(
    eventRegistration,
    added.map((person, i) => ({ ...asInvited(person), _id: newIds[i]! })),
  );
  const invited = people.map(({ _id }) => _id);
  await tell(work, held, 'invited', invited);
  return { invited };
}
