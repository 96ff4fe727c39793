import { isStaff } from '../admin/users/administrators.ts';
import { type Actor, isPrivileged } from '../records/actor.ts';
import type { Rule } from '../records/rules.ts';
import { readNumber } from '../records/written-number.ts';
import type { Event, EventPerson } from './event.ts';

export type EventDisplayStatus = 'CANCELED' | 'IN_PROGRESS' | 'CLOSED' | 'YET_TO_START';

/** Exactly one is true. */
export interface EventStatusFlags {
  is_canceled: boolean;
  is_in_progress: boolean;
  is_closed: boolean;
  is_yet_to_start: boolean;
}

/** The codes of the server's refusals, each with a text. */
export const EVENT_REFUSALS = {
  PLACE_TAKEN: 2014,
  FULL: 2020,
  TOO_FAR_AHEAD: 2023,
  TOO_LONG: 2024,
  TOO_MANY_COORDINATORS: 2025,
  GROUP_NAME_TAKEN: 2030,
  TOO_FEW_SEATS: 2031,
  TOO_MANY_REPEATS: 2032,
  FEE_UNPAID: 2041,
} as const;

type Timed = Pick<Event, 'start_datetime' | 'end_datetime' | 'is_canceled'>;
type Organized = Pick<Event, 'organizer' | 'coordinators'>;
type Person = Pick<Actor, 'me' | 'role'>;

const MINUTE = 60_000;
export const minuteOf = (moment: Date | string) => Math.floor(new Date(moment).getTime() / MINUTE);

export function displayStatusOf({ start_datetime, end_datetime, is_canceled }: Timed, now: Date): EventDisplayStatus {
  if (is_canceled) return 'CANCELED';
  if (minuteOf(now) >= minuteOf(end_datetime)) return 'CLOSED';
  return minuteOf(now) >= minuteOf(start_datetime) ? 'IN_PROGRESS' : 'YET_TO_START';
}

export function statusFlagsOf(event: Timed, now: Date): EventStatusFlags {
  const status = displayStatusOf(event, now);
  return {
    is_canceled: status === 'CANCELED',
    is_in_progress: status === 'IN_PROGRESS',
    is_closed: status === 'CLOSED',
    is_yet_to_start: status === 'YET_TO_START',
  };
}

export const isOpenEvent = (event: Timed, now: Date) =>
  ['IN_PROGRESS', 'YET_TO_START'].includes(displayStatusOf(event, now));
const isHeldAt =
  (place: string) =>
  ({ event_location_type }: Partial<Event>): boolean =>
    event_location_type?.lookup_name === place;
export const isInternal = isHeldAt('INTERNAL');
export const isOnline = isHeldAt('ONLINE');
export const isElsewhere = (event: Partial<Event>): boolean =>
  !!event.event_location_type && !isInternal(event) && !isOnline(event);

const CLOSE = 'registration_close_datetime';
const CLOSES_TOO_LATE = 'COMMON_VALIDATION_MESSAGES.VALID_REGISTRATION_CLOSE_TIME_SHOULD_LESSTHAN_EQUAL_EVENT_ENDTIME';

/** Registration closes before the end. An extension moves both to the same moment, where they may stay. */
export const closesInTime: Rule<Event> = ({ registration_close_datetime: close, end_datetime: end }, { changes }) => {
  const left = close && end ? Date.parse(end) - Date.parse(close) : Infinity;
  return left > 0 || (left === 0 && !changes(CLOSE)) ? undefined : { text: CLOSES_TOO_LATE, field: CLOSE };
};

export const isPublicEvent = ({ privacy_type }: Pick<Event, 'privacy_type'>) =>
  privacy_type?.lookup_name?.toUpperCase() === 'PUBLIC';
export const takesRegistrations = (event: Event, now: Date) =>
  isOpenEvent(event, now) && minuteOf(now) <= minuteOf(event.registration_close_datetime);

export const profileIdOf = (person: Pick<EventPerson, 'user_profile_id'> | undefined): number | undefined =>
  typeof person?.user_profile_id === 'object' ? person.user_profile_id._id : person?.user_profile_id;
export const ownsEvent = ({ organizer }: Organized, id: number | undefined) => profileIdOf(organizer) === id;
export const coordinatesEvent = ({ coordinators }: Organized, id: number | undefined) =>
  !!coordinators?.some((one) => profileIdOf(one) === id);
export const managesEvent = (event: Organized, id: number) => ownsEvent(event, id) || coordinatesEvent(event, id);

/** Its managers, and whoever stands in once none of them can open it. */
export const looksAfterEvent = (event: Organized & Pick<Event, 'is_left'>, { me, role }: Person) =>
  managesEvent(event, me) || (!!event.is_left && isPrivileged({ role }));

/** Extending and inviting, as well as any change of the event's own data. */
export const mayChange = (event: Event, actor: Pick<Actor, 'me' | 'role' | 'now'>) =>
  looksAfterEvent(event, actor) && isOpenEvent(event, actor.now);
export const mayInvite = (event: Event, actor: Pick<Actor, 'me' | 'role' | 'now'>) =>
  mayChange(event, actor) && !event.invite_all;
export const mayRepeat = (event: Event, { me, now }: Pick<Actor, 'me' | 'now'>) =>
  managesEvent(event, me) && displayStatusOf(event, now) === 'CLOSED';

/** Its managers, and those who may act for them. */
export const runsEvent = (event: Organized, actor: Person) => managesEvent(event, actor.me) || isStaff(actor.role);

export const seatAllowance = ({ seat_limit = 0, seat_limit_buffer_percentage }: Partial<Event>) =>
  seat_limit + Math.round((seat_limit * (seat_limit_buffer_percentage ?? 0)) / 100);

/** Cancelled and rejected registrations keep their seats. */
export const seatsGivenUp = (event: Partial<Event>) =>
  (event.count_cancelled_registrations ?? 0) + (event.count_rejected_registrations ?? 0);
export const seatsTaken = (event: Partial<Event>) =>
  (event.count_active_registrations ?? 0) +
  (event.count_invited_registrations ?? 0) +
  (event.count_requested_registrations ?? 0) +
  seatsGivenUp(event);

export const seatsLeft = (event: Partial<Event>) => Math.max(0, seatAllowance(event) - seatsTaken(event));
export const isSeatLimitExceeded = (event: Partial<Event>) => seatsLeft(event) === 0;
export const fullText = (event: Partial<Event>) =>
  seatsGivenUp(event) ? 'EVENTS.FULL_WITH_GIVEN_UP' : `VALIDATION_MESSAGES.${EVENT_REFUSALS.FULL}`;

/** Those who take part or are invited keep their seats. */
export const keepsSeats: Rule<Event> = (event, { before }) => {
  const { count_active_registrations: active = 0, count_invited_registrations: invited = 0 } = before ?? {};
  const isCut = !!before && seatAllowance(event) < Math.min(seatAllowance(before), active + invited);
  return isCut ? { text: 'EVENTS.SEATS_IN_USE', values: { count: active + invited }, field: 'seat_limit' } : undefined;
};

/** A fee as it is stored, without the marks between its thousands. One with a comma elsewhere stays as it is. */
export function plainFee(typed: unknown): string {
  const text = String(typed ?? '').trim();
  return (readNumber(text, '123,456.00') ?? text).replace(/\.00$/, '') || '0';
}
export const feeIsAmount: Rule<Event> = ({ registration_fee }) =>
  /^\d{1,7}(\.\d{1,3})?$/.test(plainFee(registration_fee))
    ? undefined
    : { text: 'EVENTS.FEE_FAULT', field: 'registration_fee' };
export const feeOf = ({ registration_fee }: Pick<Event, 'registration_fee'>) =>
  Number(Number(plainFee(registration_fee)).toFixed(2));
export const isFree = (event: Pick<Event, 'registration_fee'>) => feeOf(event) === 0;
export const hasFee = ({ registration_fee = '' }: Partial<Event>): boolean => !isFree({ registration_fee });

const LATEST = 9_999_999_999;
const sortable = (minutes: number) => String(minutes).padStart(10, '0');
/** All keys of open events sort before it. */
export const FIRST_PAST_ORDER = 'b';

export const listOrderOf = (event: Timed, now: Date): string =>
  isOpenEvent(event, now)
    ? `a${sortable(minuteOf(event.start_datetime))}`
    : `${FIRST_PAST_ORDER}${sortable(LATEST - minuteOf(event.start_datetime))}`;
