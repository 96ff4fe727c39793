import { lookupCode } from '../../domain/admin/config/lookup-code.ts';
import { userAccount } from '../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import {
  eventRegistration,
  type EventMemberStatus,
  type EventRegistration,
} from '../../domain/events/event-registration.ts';
import { displayStatusOf, isOpenEvent, isPublicEvent, profileIdOf } from '../../domain/events/event-rules.ts';
import { event, type Event, type EventPerson, type PersonCard } from '../../domain/events/event.ts';
import { knowsOnlineAddress } from '../../domain/events/member-rules.ts';
import { isPrivileged } from '../../domain/records/actor.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import { MEMBERSHIP_STATUSES } from '../../domain/social/groups/membership-statuses.ts';
import { contactOf, isClosedTo } from '../admin/users/profile-privacy.ts';
import type { Present } from '../engine/records/hooks.ts';
import { oversees } from '../engine/records/where-caller.ts';
import { membershipIn } from '../engine/session/caller.ts';
import { personOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { isExternal, managerIdsOf, presentManagers } from './event-managers.ts';
import { ofEvent, ofPerson, ownRegistrations, wasPutOut, withStatus } from './own-registrations.ts';

const EVENT_STATUSES = { CANCELED: 'CANCELLED', CLOSED: 'CLOSED', IN_PROGRESS: 'ACTIVE', YET_TO_START: 'ACTIVE' };
const statusWord = (status: EventMemberStatus) =>
  status === 'is_canceled' ? 'CANCELLED' : status.slice(3).toUpperCase();

export async function codesOf({ records }: Work, type: string): Promise<(name: string) => LookupRef> {
  const codes = await records.find(lookupCode, { path: 'lookupType.lookup_type_name', is: type });
  return (lookup_name) => ({
    lookup_id: codes.find((code) => code.lookup_name === lookup_name)?._id ?? 0,
    lookup_name,
  });
}

/** The accounts of the profiles, by the id of the profile. */
export async function accountsOf({ records }: Work, profiles: readonly UserProfile[]) {
  const accounts = await records.find(userAccount, { path: '_id', is: profiles.map(({ user_id }) => Number(user_id)) });
  const byId = new Map(accounts.map((account) => [account._id, account]));
  return new Map(profiles.map(({ _id, user_id }) => [_id, byId.get(Number(user_id))]));
}

/** Gives people their picture in place of their id. */
async function expanding(work: Work, people: readonly EventPerson[], withAddress = false) {
  const profiles = await work.records.find(userProfile, { path: '_id', is: people.map((one) => profileIdOf(one)!) });
  const accounts = await accountsOf(work, profiles);
  const byId = new Map(profiles.map((profile) => [profile._id, profile]));
  const homes = new Map<number, PersonCard['address']>();
  if (withAddress)
    for (const profile of profiles) {
      const { addresses } = await contactOf(profile, accounts.get(profile._id), work);
      const cells = addresses
        .filter(({ primary }) => primary)
        .map(({ address_line1, city, state, country, ZIP, primary }) => ({
          address_line1,
          city,
          state,
          country,
          ZIP,
          primary,
        }));
      homes.set(profile._id, cells);
    }
  return (person: EventPerson): EventPerson => {
    const [_id, { f_name, l_name }] = [profileIdOf(person)!, person];
    const profile = byId.get(_id);
    const { user_image_path, user_image_name } = (profile && personOf(profile, accounts.get(_id))) ?? {};
    const card: PersonCard = {
      _id,
      f_name,
      l_name,
      user_image_path,
      user_image_name,
      is_closed: profile && isClosedTo(profile, work.caller),
      address: homes.get(_id),
    };
    return { ...person, user_profile_id: card };
  };
}

async function addStatuses(registrations: readonly EventRegistration[], work: Work): Promise<void> {
  if (!registrations.length) return;
  const code = await codesOf(work, 'REGISTRATION_STATUSES');
  for (const one of registrations) {
    const flags = MEMBERSHIP_STATUSES.map((status) => [status, status === one.registration_status_field]);
    one.registration_status = { ...Object.fromEntries(flags), ...code(statusWord(one.registration_status_field)) };
  }
}

/** An event that none of its people can open is for those above them to change. Fans can coordinate one, but not change it. */
async function markLeft(events: readonly Event[], work: Work): Promise<void> {
  const isOverseen = ({ enterprise }: Event) => isPrivileged(membershipIn(work.caller, enterprise.enterprise_id));
  const overseen = events.filter((one) => isOverseen(one) && isOpenEvent(one, work.now));
  if (!overseen.length) return;
  const managersOf = await presentManagers(work, overseen);
  for (const one of overseen) one.is_left = managersOf(one).every(isExternal);
}

/** The caller's own part in each event; else that another of their profiles is blocked there, which holds for the person. */
export async function addOwnRegistrations({ records: events, work }: Present<Event>): Promise<void> {
  await markLeft(events, work);
  const there = ofEvent(events.map(({ _id }) => _id));
  const blocked = { all: [there, ofPerson(work.caller.ownProfileIds), withStatus('is_blocked')] };
  const found = await Promise.all([ownRegistrations(work, there), work.records.find(eventRegistration, blocked)]);
  // People check out with the profile that they have checked in with.
  for (const one of found[1]) delete one.check_in_datetime;
  const own = found.flat();
  await addStatuses(own, work);
  for (const one of events) one.eventRegistrationData = own.find(({ event: { event_id } }) => event_id === one._id);
}

/** Lists keep the coordinators' plain ids. */
export async function presentEvents({ records: events, work, request }: Present<Event>): Promise<void> {
  const isList = !!request;
  const code = await codesOf(work, 'EVENT_STATUSES');
  const people = events.flatMap(({ organizer, coordinators }) => [organizer, ...((!isList && coordinators) || [])]);
  const expanded = await expanding(work, people.filter(Boolean));
  for (const one of events) {
    const registration = one.eventRegistrationData;
    delete one.closed_to;
    // Whoever stands in finds it in the form.
    if (!one.is_left && !knowsOnlineAddress(one, registration, work.caller.profileId)) delete one.event_url;
    one.organizer &&= expanded(one.organizer);
    if (!isList) one.coordinators = (one.coordinators ?? []).map(expanded);
    one.status = code(EVENT_STATUSES[displayStatusOf(one, work.now)]);
    one.eventRegistrations = registration ? [registration] : [];
    one.Requested = registration?.registration_status_field === 'is_requested';
  }
}

export async function presentRegistrations({
  records: registrations,
  work,
}: Present<EventRegistration>): Promise<void> {
  const { caller, records } = work;
  await addStatuses(registrations, work);
  const events = await records.find(event, { path: '_id', is: registrations.map((one) => one.event.event_id) });
  const expanded = await expanding(
    work,
    registrations.map(({ user_profile }) => user_profile),
    true,
  );
  for (const one of registrations) {
    const parent = events.find(({ _id }) => _id === one.event.event_id)!;
    const { _id, event_name, start_datetime, end_datetime, duration, privacy_type, is_canceled } = parent;
    const isOwn = profileIdOf(one.user_profile) === caller.profileId;
    const runsIt =
      managerIdsOf(parent).includes(caller.profileId) ||
      (await oversees(work, parent.enterprise.enterprise_id, 'EVENTS', 'EDIT'));
    if (!isOwn && !runsIt) delete one.payment;
    one.user_profile = expanded(one.user_profile);
    // A private event is closed to them, and so is when and where it takes place.
    if (isOwn && !runsIt && !isPublicEvent(parent) && (wasPutOut(one) || parent.closed_to?.includes(caller.profileId)))
      continue;
    Object.assign(one, {
      event_start_date: start_datetime,
      event_end_date: end_datetime,
      duration,
      event_group: parent.event_group,
      eventdata: {
        _id,
        event_name,
        start_datetime,
        end_datetime,
        duration,
        privacy_type,
        is_canceled,
        address: { venue: parent.address?.venue },
      },
    });
  }
}
