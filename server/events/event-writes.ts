import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { endAfter } from '../../domain/dates/time-window.ts';
import { eventRegistration } from '../../domain/events/event-registration.ts';
import {
  displayStatusOf,
  EVENT_REFUSALS,
  isPublicEvent,
  ownsEvent,
  plainFee,
  profileIdOf,
  seatAllowance,
} from '../../domain/events/event-rules.ts';
import { event, type Event, type EventPerson } from '../../domain/events/event.ts';
import { MOST_OCCURRENCES, occurrenceStarts } from '../../domain/events/recurrence.ts';
import { facility } from '../../domain/facilities/sites/facility.ts';
import { notAllowed, notValid, Refusal, ruleBroken } from '../engine/http/refusal.ts';
import { forRules } from '../engine/records/action-rules.ts';
import type { Draft } from '../engine/records/collection.ts';
import type { Adapt, AfterWrite, BeforeWrite } from '../engine/records/hooks.ts';
import { inCircle } from '../engine/session/caller.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { moveRooms } from '../facilities/index.ts';
import { activeMemberIds, mayBeInvited, named } from '../social/index.ts';
import { checkCoordinators, checkFacility, minutesAsked, timesOf, USUAL_MINUTES } from './event-checks.ts';
import { createEventGroup, handOver } from './event-groups.ts';
import { putOutOf } from './event-managers.ts';
import { tell, tellCoordinators, tellOfChange } from './event-notices.ts';
import { newRegistration } from './own-registrations.ts';

const TIMES = ['start_datetime', 'end_datetime', 'duration', 'days', 'hours', 'minutes'] as const;

const placeOf = ({ event_location_type, facility, event_url, address }: Event) =>
  ({ INTERNAL: facility?.facility_id, ONLINE: event_url })[event_location_type.lookup_name] ??
  [address?.venue, address?.address_line1, address?.city].join();
const hasMoved = (after: Event, before: Event) =>
  after.start_datetime !== before.start_datetime ||
  after.end_datetime !== before.end_datetime ||
  placeOf(after) !== placeOf(before);

async function completePlace(draft: Draft<Event>, work: Work, before?: Event): Promise<void> {
  if (!('event_location_type' in draft || 'facility' in draft)) return;
  const whole = { ...before, ...draft } as Event;
  const kind = whole.event_location_type.lookup_name;
  const place = kind === 'INTERNAL' ? await work.records.get(facility, whole.facility!.facility_id) : undefined;
  if (place?.settings?.is_events_enabled === false) throw notValid('facility');
  Object.assign(draft, { branch: place?.branch, facility_type: place?.facility_type });
  if (place) draft.address = { ...whole.address, venue: place.facility_name };
  else draft.facility = null;
  // An address would only be the owner's own, which the form starts with.
  if (kind === 'ONLINE') draft.address = undefined;
}

/** The end follows from the length, in whichever way a body names one. The rules compare it. */
export function withEnd({ body, before }: Adapt<Event>): Record<string, unknown> {
  if (before && !TIMES.some((name) => name in body)) return body;
  const asked: Partial<Event> = {
    ...body,
    start_datetime: (body['start_datetime'] as string) ?? before?.start_datetime,
  };
  const minutes = minutesAsked(asked) || before?.duration || USUAL_MINUTES;
  return { ...body, end_datetime: endAfter(asked.start_datetime, minutes) };
}

export async function completeEvent({ draft, work, before }: BeforeWrite<Event>): Promise<void> {
  if (before) {
    // A match has its name twice.
    if (before.tournament && draft.event_name) draft.iot_event_name = draft.event_name;
    // People are on their way, or there already.
    if (draft.address && displayStatusOf(before, work.now) === 'IN_PROGRESS')
      draft.address = { ...before.address, venue: draft.address.venue };
  }
  if (!before || 'registration_fee' in draft) {
    draft.registration_fee = plainFee(draft.registration_fee);
  }
  if (!before || TIMES.some((name) => name in draft)) {
    const start_datetime = draft.start_datetime ?? before!.start_datetime;
    const minutes = minutesAsked({ ...draft, start_datetime }) || (before?.duration ?? 0);
    Object.assign(draft, timesOf(start_datetime, minutes, work.now));
  }
  await completePlace(draft, work, before);
  if (before && draft.organizer) {
    const isOther = !ownsEvent(before, profileIdOf(draft.organizer));
    if (isOther && (await forRules(event, before, work)).is_left) await checkOrganizer(work, draft as Event);
    else delete draft.organizer;
    draft.coordinators ??= before.coordinators;
  }
  const whole = { ...before, ...draft } as Event;
  if (draft.coordinators) {
    whole.coordinators = draft.coordinators = draft.coordinators.filter((one) => !ownsEvent(whole, profileIdOf(one)));
    await checkCoordinators(work, whole);
  }
  if (!before) return completeNewEvent(draft as Event, work);
  if (hasMoved(whole, before)) await checkFacility(work, whole);
}

/** Fans run no events, and whoever has left neither. */
async function checkOrganizer(work: Work, { organizer }: Event): Promise<void> {
  const owner = { path: '_id', is: profileIdOf(organizer)! };
  if (!(await work.records.first(userProfile, { all: [owner, mayBeInvited] })))
    throw new Refusal(400, 'Not an active member', { text: 'EVENTS.MEMBERS_ORGANIZE', field: 'organizer' });
}

async function completeNewEvent(draft: Event, work: Work): Promise<void> {
  const { caller } = work;
  if (!ownsEvent(draft, caller.profileId) && !inCircle(caller, 'admins', draft.enterprise.enterprise_id))
    throw notAllowed('Only administrators make events for others');
  // Such as the owner of a copied event, who has left.
  await checkOrganizer(work, draft);
  if (!isPublicEvent(draft)) draft.closed_to = await putOutOf(work, draft);
  const starts = occurrenceStarts(draft);
  if (!starts.length || starts.length > MOST_OCCURRENCES)
    throw ruleBroken(EVENT_REFUSALS.TOO_MANY_REPEATS, 'No occurrence, or too many', MOST_OCCURRENCES);
  Object.assign(draft, startingAt(draft, starts[0]!, work.now));
  await checkFacility(work, draft);
  if (draft.create_group) draft.event_group = await createEventGroup(work, draft);
}

/** Registration closes as long before each occurrence as it does before the first. */
function startingAt(model: Event, start: string, now: Date) {
  const shift = Date.parse(start) - Date.parse(model.start_datetime);
  return {
    ...timesOf(start, model.duration, now),
    registration_close_datetime: new Date(Date.parse(model.registration_close_datetime) + shift).toISOString(),
  };
}

async function firstInvitees(made: Event, work: Work): Promise<EventPerson[]> {
  const ofGroups = made.invite_all
    ? await activeMemberIds(
        work,
        (made.group ?? []).map(({ group_id }) => group_id),
      )
    : [];
  const ids = [...ofGroups, ...(made.invitesObj ?? []).map((one) => profileIdOf(one)!)];
  const profiles = await work.records.find(userProfile, { path: '_id', is: ids });
  return profiles.filter((profile) => isActive(profile) && !ownsEvent(made, profile._id)).map(named);
}

/** Of a whole series. */
const MOST_REGISTRATIONS = 20_000;
/** Others wait for a transaction, so the rest follows in more of them. */
const REGISTRATIONS_AT_ONCE = 300;

/** Adds the further occurrences and the first registrations; `made` gets its counters for the reply. */
async function startEvent(made: Event, work: Work): Promise<void> {
  const { records } = work;
  const invited = await firstInvitees(made, work);
  const needed = invited.length + (made.register_owner ? 1 : 0);
  if (invited.length && needed > seatAllowance(made))
    throw ruleBroken(EVENT_REFUSALS.TOO_FEW_SEATS, 'Too few seats', needed);
  const further = occurrenceStarts(made).slice(1);
  if (further.length && needed * (further.length + 1) > MOST_REGISTRATIONS) {
    const most = Math.max(1, Math.floor(MOST_REGISTRATIONS / needed));
    throw ruleBroken(EVENT_REFUSALS.TOO_MANY_REPEATS, 'Too many invitations at once', most);
  }
  const first = await records.update(event, made._id, {
    invitesObj: undefined,
    ...(further.length && { series_id: made._id }),
  });
  // A picture belongs to one record, which removes it when it is replaced.
  const { _id, event_image_path, event_image_name, ...model } = first;
  const series: Event[] = [first];
  for (const start of further) {
    const next = { ...model, ...startingAt(first, start, work.now) } as Event;
    // One notice tells of a whole series, unless it is off: then each day is switched on by itself.
    if (!next.is_enabled) next.invited_while_off = invited.map((one) => profileIdOf(one)!);
    await checkFacility(work, next, false);
    series.push(await records.insert(event, next));
  }
  const registrations = series.flatMap((one) => [
    ...(made.register_owner ? [newRegistration(one, made.organizer, 'is_active')] : []),
    ...invited.map((person) => newRegistration(one, person, 'is_invited')),
  ]);
  const store = async (to: Work, some: typeof registrations) => {
    const ids = await to.records.nextIds(some.length);
    await to.records.insertAll(
      eventRegistration,
      some.map((fields, i) => ({ ...fields, _id: ids[i]! })),
    );
  };
  await store(work, registrations.slice(0, REGISTRATIONS_AT_ONCE));
  for (let next = REGISTRATIONS_AT_ONCE; next < registrations.length; next += REGISTRATIONS_AT_ONCE) {
    const some = registrations.slice(next, next + REGISTRATIONS_AT_ONCE);
    work.afterCommit(() => work.server.write(work.caller, (more) => store(more, some)));
  }
  await tell(
    work,
    made,
    'invited',
    invited.map((one) => profileIdOf(one)!),
  );
  Object.assign(made, { invitesObj: undefined }, await records.get(event, made._id));
}

export async function afterEventWrite({ record: stored, work, before }: AfterWrite<Event>): Promise<void> {
  if (!before) await startEvent(stored, work);
  else {
    const isMoved = hasMoved(stored, before);
    if (isMoved) await moveRooms(work, stored, before);
    await tellOfChange(work, stored, before, isMoved);
  }
  await tellCoordinators(work, stored, before);
  if (before && !ownsEvent(stored, profileIdOf(before.organizer))) await handOver(work, stored, before);
}
