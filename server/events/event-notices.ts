import { LANGUAGES } from '../../domain/admin/config/languages.ts';
import { ADMINISTRATOR_ROLES } from '../../domain/admin/users/administrators.ts';
import { isKeeper } from '../../domain/admin/users/rights-keepers.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import { dayText } from '../../domain/dates/day-text.ts';
import { dayIn } from '../../domain/dates/utc-offset.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { coordinatesEvent, isPublicEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { offsetsOf } from '../admin/users/people-preferences.ts';
import type { OtherWritten } from '../engine/records/hooks.ts';
import { isSame } from '../engine/records/is-same.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import {
  followAccess,
  isAbout,
  notify,
  opens,
  profileStanding,
  readersOf,
  withdraw,
  type Notice as NoticeAbout,
} from '../notifications/index.ts';
import { eventsAhead, isExternal, managedBy, managerIdsOf, presentManagers } from './event-managers.ts';
import { ORGANIZES } from '../social/index.ts';
import { ofEvent, ofPerson, withStatus } from './own-registrations.ts';

const NOTICES = {
  invited: [
    'INVITATION',
    '{actor} invited you to {name}',
    '{actor} ने आपको {name} में आमंत्रित किया',
    '{actor} te ha invitado a {name}',
    '{actor} మిమ్మల్ని {name}కు ఆహ్వానించారు',
  ],
  requested: [
    'REQUEST',
    '{actor} asks to join {name}',
    '{actor} ने {name} में शामिल होने का अनुरोध किया',
    '{actor} pide unirse a {name}',
    '{actor} {name}లో చేరడానికి అభ్యర్థించారు',
  ],
  accepted: [
    'UPDATE',
    'You have a place at {name}',
    '{name} में आपकी जगह पक्की है',
    'Tienes plaza en {name}',
    '{name}లో మీకు సీటు ఉంది',
  ],
  rejected: [
    'UPDATE',
    'Your request to join {name} was declined',
    '{name} में शामिल होने का आपका अनुरोध अस्वीकार हुआ',
    'Tu solicitud para {name} ha sido rechazada',
    '{name}లో చేరడానికి మీ అభ్యర్థనను తిరస్కరించారు',
  ],
  removed: [
    'CANCELLATION',
    'You no longer have a place at {name}',
    '{name} में अब आपकी जगह नहीं है',
    'Ya no tienes plaza en {name}',
    '{name}లో మీకు ఇక సీటు లేదు',
  ],
  uninvited: [
    'CANCELLATION',
    'Your invitation to {name} was withdrawn',
    '{name} के लिए आपका आमंत्रण वापस ले लिया गया',
    'Se ha retirado tu invitación a {name}',
    '{name}కు మీ ఆహ్వానాన్ని వెనక్కి తీసుకున్నారు',
  ],
  coordinator: [
    'UPDATE',
    '{actor} made you a coordinator of {name}',
    '{actor} ने आपको {name} का समन्वयक बनाया',
    '{actor} te ha encargado coordinar {name}',
    '{actor} మిమ్మల్ని {name} సమన్వయకర్తగా చేశారు',
  ],
  organizer: ['UPDATE', ORGANIZES.en, ORGANIZES.hd, ORGANIZES.sp, ORGANIZES.te],
  moved: [
    'UPDATE',
    '{name} has a new time or place',
    '{name} का समय या स्थान बदल गया है',
    '{name} tiene nueva hora o nuevo lugar',
    '{name} సమయం లేదా స్థలం మారింది',
  ],
  extended: [
    'UPDATE',
    '{name} now ends later',
    '{name} अब देर से समाप्त होगा',
    '{name} termina más tarde',
    '{name} ఇప్పుడు ఆలస్యంగా ముగుస్తుంది',
  ],
  canceled: [
    'CANCELLATION',
    '{name} has been cancelled',
    '{name} रद्द कर दिया गया है',
    '{name} se ha cancelado',
    '{name} రద్దయింది',
  ],
  off: [
    'CANCELLATION',
    '{name} has been switched off and does not take place for now',
    '{name} बंद कर दिया गया है और अभी नहीं होगा',
    '{name} se ha desactivado y por ahora no se celebra',
    '{name} ఆఫ్ చేయబడింది, ప్రస్తుతానికి జరగదు',
  ],
  on: [
    'UPDATE',
    '{name} takes place after all',
    '{name} अब होगा',
    '{name} se celebra después de todo',
    '{name} ఇప్పుడు జరుగుతుంది',
  ],
  paid: [
    'PAYMENT',
    'Your fee for {name} has arrived',
    '{name} के लिए आपका शुल्क मिल गया है',
    'Hemos recibido tu cuota de {name}',
    '{name} కోసం మీ రుసుము అందింది',
  ],
  paidTwice: [
    'PAYMENT',
    '{actor} has paid the fee for {name} twice; one payment is to be refunded',
    '{actor} ने {name} का शुल्क दो बार चुकाया है; एक भुगतान लौटाया जाना है',
    '{actor} ha pagado dos veces la cuota de {name}; hay que devolver un pago',
    '{actor} {name} రుసుమును రెండుసార్లు చెల్లించారు; ఒక చెల్లింపును తిరిగి ఇవ్వాలి',
  ],
} as const;
type Notice = keyof typeof NOTICES;

/**
 * The events of a series share their name, so its day tells which one is meant. Far to the east or west it is another one:
 * readers are sorted by the day in their own calendar.
 */
async function byDay(work: Work, { series_id, start_datetime, utc_offset }: Event, to: readonly number[]) {
  if (!series_id) return new Map([['', to]]);
  const readers = await work.records.find(userProfile, { path: '_id', is: to });
  const offsetOf = await offsetsOf(work, readers);
  const days = Map.groupBy(readers, (one) => dayIn(new Date(start_datetime), offsetOf(one) ?? utc_offset));
  return new Map([...days].map(([day, some]) => [day, some.map(({ _id }) => _id)]));
}

/** A request that has been answered or withdrawn leaves the inboxes of all who could have answered it. */
const requestKey = (eventId: number, personId: number) => `request:${eventId}:${personId}`;
export const closeRequest = (work: Work, id: number, personId: number): Promise<void> =>
  withdraw(work, { page: 'EVENTS', id, once: requestKey(id, personId) });

/** What notices tell of. The later of two about one thing replaces the earlier, which no longer holds. */
const THINGS = {
  seat: ['invited', 'uninvited', 'accepted', 'rejected', 'removed'],
  coordinator: ['coordinator', 'organizer'],
  standing: ['off', 'on', 'canceled'],
} satisfies Record<string, readonly Notice[]>;
type Thing = keyof typeof THINGS;

function keyOf(work: Work, notice: Notice, id: number): string | undefined {
  if (notice === 'requested') return requestKey(id, work.caller.profileId);
  const thing = Object.entries(THINGS).find(([, notices]) => (notices as readonly Notice[]).includes(notice))?.[0];
  return thing && `${thing}:${id}`;
}

/** Takes back what people were told of something that has changed. */
export const outdate = (work: Work, id: number, thing: Thing, to: readonly number[]): Promise<void> =>
  withdraw(work, { page: 'EVENTS', id, once: `${thing}:${id}`, to });

/** With an actor where that isn't the caller. Whoever is invited to an event that is off can't open it before it is on. */
export async function tell(
  work: Work,
  about: Event,
  notice: Notice,
  to: readonly number[],
  actor?: NoticeAbout['actor'],
  once = keyOf(work, notice, about._id),
): Promise<void> {
  if (!to.length) return;
  const { invited_while_off: unaware = [], closed_to = [] } = about;
  if (notice === 'invited' && !about.is_enabled)
    return work.records.updateQuietly(event, about._id, { invited_while_off: [...new Set([...unaware, ...to])] });
  const managers = managerIdsOf(about);
  // Who hasn't heard of an invitation hears of nothing else.
  const hears = (id: number) => notice === 'invited' || managers.includes(id) || !unaware.includes(id);
  const aware = to.filter((id) => hears(id) && !closed_to.includes(id));
  const [type, ...texts] = NOTICES[notice];
  for (const [day, readers] of await byDay(work, about, aware)) {
    const [en = '', hd = '', sp = '', te = ''] = texts.map((text, i) =>
      text.replace('{name}', `{name}${day && ` (${dayText(day, LANGUAGES[i]!.language_code)})`}`),
    );
    await notify(work, {
      to: readers,
      enterprise: about.enterprise,
      about: { page: 'EVENTS', id: about._id, name: about.event_name },
      type,
      text: { en, hd, sp, te },
      actor,
      once,
      // Who only takes part can't open it now.
      ...((notice === 'off' || (isOut(notice) && !isPublicEvent(about))) && { route: '/events/events/list' }),
    });
  }
}

const isOut = (notice: Notice) => ['removed', 'uninvited', 'rejected'].includes(notice);

const coordinatorIdsOf = (one?: Event) => (one?.coordinators ?? []).map((person) => profileIdOf(person)!);

/** Those who answer requests: its managers, or the administrators who may edit events once none of them can. */
export async function answeringIds(work: Work, about: Event): Promise<number[]> {
  const managers = (await presentManagers(work, [about]))(about);
  if (managers.length) return managers.map(({ _id }) => _id);
  const administering = { path: 'user_role.lookup_name', is: ADMINISTRATOR_ROLES };
  const there = { path: 'enterprise.enterprise_id', is: about.enterprise.enterprise_id };
  const answering: number[] = [];
  for (const one of await work.records.find(userProfile, { all: [there, administering] }))
    if (isKeeper(one.user_role.lookup_name) || (await opens(work, 'EVENTS', one, 'EDIT'))) answering.push(one._id);
  return answering;
}

/** Open requests wait for those who answer them now, and no longer for those who did. */
export async function followRequests(work: Work, about: Event): Promise<void> {
  const requests = await work.records.find(eventRegistration, {
    all: [ofEvent(about._id), withStatus('is_requested')],
  });
  const answering = requests.length ? await answeringIds(work, about) : [];
  for (const { user_profile: actor } of requests) {
    const request = { page: 'EVENTS', id: about._id, once: requestKey(about._id, profileIdOf(actor)!) } as const;
    const aware = await readersOf(work, isAbout(request));
    const gone = aware.filter((id) => !answering.includes(id));
    if (gone.length) await withdraw(work, { ...request, to: gone });
    const added = answering.filter((id) => !aware.includes(id));
    // Also whoever has caused this, such as the administrator who has let the organizer go.
    await tell({ ...work, caller: work.server.itself }, about, 'requested', added, actor, request.once);
  }
}

/** Somebody who leaves, or comes back, may have been the last who answers requests. Whoever is made a fan coordinates no more. */
export async function followPerson({ record, core, work, before }: OtherWritten): Promise<void> {
  if (core.path !== userProfile.path || !before) return;
  const [now, earlier] = [record, before] as unknown as [UserProfile, UserProfile];
  const becameExternal = isExternal(now) && !isExternal(earlier);
  if (isActive(now) === isActive(earlier) && isSame(profileStanding(now), profileStanding(earlier))) return;
  for (const one of await eventsAhead(work, now.enterprise, managedBy(now._id))) {
    if (becameExternal && coordinatesEvent(one, now._id)) await dismiss(work, one, now._id);
    else await followRequests(work, one);
  }
}

/** Tells people that they coordinate the event from now on, and takes that back of those who don't any more. */
export async function tellCoordinators(work: Work, stored: Event, before?: Event): Promise<void> {
  const [now, earlier] = [coordinatorIdsOf(stored), coordinatorIdsOf(before)];
  const gone = earlier.filter((id) => !now.includes(id));
  if (gone.length) await outdate(work, stored._id, 'coordinator', gone);
  if (before && !isSame(managerIdsOf(stored), managerIdsOf(before))) await followRequests(work, stored);
  await tell(
    work,
    stored,
    'coordinator',
    now.filter((id) => !earlier.includes(id)),
  );
}

/** The person coordinates the event no more. */
export async function dismiss(work: Work, from: Event, id: number): Promise<void> {
  const coordinators = from.coordinators?.filter((one) => profileIdOf(one) !== id);
  await tellCoordinators(work, await work.records.update(event, from._id, { coordinators }), from);
}

export const memberIdOf = ({ user_profile }: EventRegistration) => profileIdOf(user_profile)!;

/** Those who run the event, take part in it or still may, and `others`. */
export async function tellEverybody(
  work: Work,
  about: Event,
  notice: Notice,
  others: readonly number[] = [],
): Promise<void> {
  const concerned = await work.records.find(eventRegistration, {
    all: [ofEvent(about._id), withStatus('is_active', 'is_invited', 'is_requested')],
  });
  if (notice === 'canceled') {
    // There is no seat left to have, or to answer about.
    await outdate(work, about._id, 'seat', concerned.map(memberIdOf));
    for (const one of concerned)
      if (one.registration_status_field === 'is_requested') await closeRequest(work, about._id, memberIdOf(one));
  }
  await tell(work, about, notice, [...managerIdsOf(about), ...concerned.map(memberIdOf), ...others]);
}

/** Those who were invited to an event while it was off. */
async function inviteLate(work: Work, { invited_while_off: unaware = [], ...now }: Event): Promise<void> {
  const invited = await work.records.find(eventRegistration, {
    all: [ofEvent(now._id), ofPerson(unaware), withStatus('is_invited')],
  });
  await tell(work, now, 'invited', invited.map(memberIdOf));
}

/**
 * An event that is off can be opened by its managers alone. What its people were told leaves their inboxes until it is on,
 * and so do they learn of its new time or place, and of their invitation.
 */
export async function tellOfChange(
  work: Work,
  now: Event,
  before: Event,
  isMoved: boolean,
  others: readonly number[] = [],
): Promise<void> {
  const { _id: id, is_enabled: isOn } = now;
  const isAhead = !now.is_canceled && now.end_datetime > work.now.toISOString();
  const about = { page: 'EVENTS', id } as const;
  if (isOn !== before.is_enabled) {
    // Of one that has been off from its start nobody has heard that it is.
    const isNews = !isOn || (await readersOf(work, isAbout({ ...about, once: keyOf(work, 'off', id) }))).length > 0;
    if (isAhead && isNews) await tellEverybody(work, now, isOn ? 'on' : 'off', others);
    await followAccess(work, about);
  }
  if (!isOn) {
    if (isMoved) await work.records.updateQuietly(event, id, { moved_while_off: true });
    return;
  }
  if (isMoved || now.moved_while_off) await tellEverybody(work, now, 'moved', others);
  if (isAhead && now.invited_while_off) await inviteLate(work, now);
  if (now.moved_while_off || now.invited_while_off)
    await work.records.updateQuietly(event, id, { moved_while_off: undefined, invited_while_off: undefined });
}
