/*
 * Works out which buttons a map popup offers for a record, and what a pressed one writes for the
 * app. `buttonStates` picks a branch by the `pn` and `fp` parameters, and for reservable pages
 * hands over to `reservationStates`, which weighs status, event and person. `popupActions` is a
 * separate table from an action to an object of storage keys and values, with the request under
 * `PAGE_NAME`. The two halves share no state, and some names differ between them: the button
 * `checkin` goes with the action `checkedin`.
 */
import { beginsWithPeople } from '../admin/users/managing-people.ts';
import { profileIdOf } from '../events/event-rules.ts';
import { mapKeys as keys } from './map-keys.ts';
import type { MapUrlParams } from './map-url-params.ts';
import type { Person, PopupRecord } from './popup-record.ts';

const RESERVATION_BUTTONS = [
  'updatereservation',
  'checkin',
  'checkout',
  'extend',
  'cancel',
  'reservefleet',
  'sendreq',
  'invite',
] as const;

export type RecordButton = (typeof RESERVATION_BUTTONS)[number] | 'message' | 'call';
/** A blocked button looks as usual, but can't be pressed. A hidden one has no state. */
export type ButtonState = 'enabled' | 'disabled' | 'blocked';
export type ButtonStates = Partial<Record<RecordButton, ButtonState>>;

export interface BarCase extends Pick<MapUrlParams, 'pn' | 'fp'> {
  readonly record: PopupRecord;
  readonly hasSeveral: boolean;
  readonly parentchild: boolean;
  /** The person's profile id, and their role. */
  readonly me?: number;
  readonly role?: string;
}

type Enabled = readonly RecordButton[];
const OF_EVENTS: Enabled = ['sendreq', 'invite'];

/**
 * Without the `!!me` test, a visitor with no id could match a record with no person, and would be
 * treated as its holder.
 */
const isMe = ({ me }: BarCase, person?: Person) => !!me && profileIdOf(person) === me;
const isAdmin = ({ role }: BarCase) => role === 'SUPER_ADMIN' || role === 'ENTERPRISE_ADMIN';

/**
 * Hiding wins over enabling, because hidden ids are dropped before states are given:
 * `states(['invite'], OF_EVENTS)` has no `invite` at all.
 */
function states(enabled: Enabled, hidden: Enabled = []): ButtonStates {
  const shown = RESERVATION_BUTTONS.filter((id) => !hidden.includes(id));
  return Object.fromEntries(shown.map((id) => [id, enabled.includes(id) ? 'enabled' : 'disabled']));
}

function reservationStates(given: BarCase): ButtonStates {
  const { reservation_status, event, eventsData, eventRegistrationsData, reserved_by } = given.record;
  const status = reservation_status?.lookup_name;
  // Tested before the status, so a popup for several records shows the other seven buttons
  // disabled, whatever this record's status is.
  if (given.hasSeveral) return states([], ['reservefleet']);
  // Without a status there is nothing to change or cancel: only `reservefleet` can be enabled, and
  // `parentchild` disables that too.
  if (!status) return states(given.parentchild ? [] : ['reservefleet'], OF_EVENTS);
  if (status !== 'RESERVED' && status !== 'CHECKED_IN') return states([]);

  const isIn = status === 'CHECKED_IN';
  const ofHolder: Enabled = isIn ? ['checkout', 'extend'] : ['updatereservation', 'checkin', 'cancel'];
  // A reservation without an event belongs to `reserved_by`. Past this line the organizer takes
  // that part.
  if (!event?.event_id) return states(isMe(given, reserved_by) || isAdmin(given) ? ofHolder : [], OF_EVENTS);

  const privacy = eventsData?.privacy_type?.lookup_name;
  const hidden: Enabled = isIn ? ['reservefleet'] : [];
  // An admin acts for the organizer only until check-in. Afterwards an admin who isn't the
  // organizer falls through to the guest's states below.
  if (isMe(given, eventsData?.organizer) || (!isIn && isAdmin(given)))
    return states(privacy === 'PRIVATE' ? [...ofHolder, 'invite'] : ofHolder, hidden);
  // A missing list gives `undefined`, which counts as not registered, so a public event then
  // offers `sendreq`.
  const isRegistered = eventRegistrationsData?.some(({ user_profile }) => isMe(given, user_profile));
  // `blocked` must be spread last to replace the `disabled` that `states` gave `checkout`. Before
  // check-in, `false` is spread, which adds nothing.
  return {
    ...states(privacy === 'PUBLIC' && !isRegistered ? ['sendreq'] : [], hidden),
    ...(isIn && { checkout: 'blocked' }),
  };
}

/** The buttons beside Locate, which every popup has. */
export function buttonStates(given: BarCase): ButtonStates {
  const { pn = '', fp, record } = given;
  // `fp` must be the text "true". A bare `?fp` is parsed to the boolean `true`, and so matches
  // neither this test nor the one for "false" below.
  const isTransactable = fp === 'true' && !!record.is_transactable;
  if (['events', 'facilityreservations', 'facilities'].includes(pn))
    return isTransactable ? reservationStates(given) : {};
  if (!['users', 'messagehistory', 'callhistory'].includes(pn)) return {};
  if (isMe(given, record.reserved_by) && !isAdmin(given)) return {};
  // A role that fails this test gets no buttons at all; it doesn't fall through to `reservefleet`.
  if (fp === 'false' || (isTransactable && record.reservation_status?.lookup_name))
    return beginsWithPeople(given.role ?? '') ? { message: 'enabled', call: 'enabled' } : {};
  return isTransactable ? { reservefleet: 'enabled' } : {};
}

export type PageRequest =
  | `facilityreservation${'checkin' | 'checkout' | 'extend' | 'cancel' | 'update' | 'create'}`
  | `event${'scheckin' | 'checkout' | 'extend' | 'cancel' | 'update' | 'create' | '_invite_members'}`
  | 'send_request'
  | 'messages'
  | 'call';

type Writes = { [keys.PAGE_NAME]: PageRequest } & Record<string, unknown>;

const asks = (request: PageRequest) => ({ [keys.PAGE_NAME]: request });
const ofEvent = ({ event }: PopupRecord) => ({ [keys.EVENT_RESERVATION_ID]: event?.event_id });
const ofRecord = ({ _id }: PopupRecord) => ({ [keys.FACILITY_RESERVATION_ID]: _id });
const whole = (record: PopupRecord) => ({ ...ofRecord(record), [keys.FACILITY_INFO]: record });
/**
 * Any other status makes this false, just as an event id does, and the action then takes its event
 * branch.
 */
const isAlone = (record: PopupRecord, status: string) =>
  record.reservation_status?.lookup_name === status && !record.event?.event_id;

/** What each action writes for the app, in this order. */
export const popupActions = {
  checkedin: (record) =>
    isAlone(record, 'RESERVED')
      ? { ...ofRecord(record), ...asks('facilityreservationcheckin') }
      : { ...ofEvent(record), ...asks('eventscheckin') },
  checkedout: (record) =>
    isAlone(record, 'CHECKED_IN')
      ? { ...asks('facilityreservationcheckout'), ...ofRecord(record) }
      : { ...asks('eventcheckout'), ...ofEvent(record) },
  // Here the reservation's id goes under `FLEET_RESERVATION_ID`, unlike in the neighbouring
  // actions.
  extendevent: (record) =>
    isAlone(record, 'CHECKED_IN')
      ? { ...asks('facilityreservationextend'), [keys.FLEET_RESERVATION_ID]: record._id }
      : { ...asks('eventextend'), ...ofEvent(record) },
  cancel: (record) =>
    isAlone(record, 'RESERVED')
      ? { ...asks('facilityreservationcancel'), ...ofRecord(record) }
      : { ...asks('eventcancel'), ...ofEvent(record) },
  updateReservation: (record) => ({
    ...asks(isAlone(record, 'RESERVED') ? 'facilityreservationupdate' : 'eventupdate'),
    ...whole(record),
  }),
  // Only an explicit `false` asks for a plain reservation; missing settings lead to `eventcreate`.
  reserveFleet: (record) => ({
    ...asks(record.settings?.is_events_enabled === false ? 'facilityreservationcreate' : 'eventcreate'),
    ...whole(record),
  }),
  sendreq: (record) => ({ ...ofEvent(record), ...asks('send_request') }),
  invitemembers: (record) => ({ ...ofEvent(record), ...asks('event_invite_members') }),
  message: ({ reserved_by }) => ({ ...asks('messages'), [keys.ASKED_PERSON]: reserved_by }),
  call: ({ reserved_by }) => ({ ...asks('call'), [keys.ASKED_PERSON]: reserved_by }),
} satisfies Record<string, (record: PopupRecord) => Writes>;
