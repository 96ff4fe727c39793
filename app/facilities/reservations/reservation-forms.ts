import { endAfter, isReversed, wholeMinute } from '../../../domain/dates/time-window.ts';
import type { Event } from '../../../domain/events/event.ts';
import { RESERVATION_REFUSALS, type FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import { session } from '../../core/session/session.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormDeclaration, FormVariant, KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { servedEventOf } from './served-event.ts';

type Field = KindField<FacilityReservation>;
type Context = FormContext<FacilityReservation>;

/** The duration picker's step, and so the first duration. */
const DEFAULT_DURATION = 5;
const { PLACE_TAKEN, NOT_LATER } = RESERVATION_REFUSALS;
const codes = { [PLACE_TAKEN]: `COMMON_STATUS_CODES.${PLACE_TAKEN}` };

const isBelow = ({ parent }: Context, name: 'facility_name' | 'event_name') => !!parent && name in parent;
const ofParent = (context: Context) => isBelow(context, 'facility_name');
/** A room for an event is wanted while that takes place. */
const timesOf = ({ start_datetime, end_datetime }: Event) => ({ start_datetime, end_datetime });
const stillToCome = () => [['period_from', wholeMinute(new Date())]] as const;

/** Shown once the record has a value for it. */
const onceSet = (name: keyof FacilityReservation, label: string, more: Partial<Field> = {}): Field => ({
  label,
  in: ['view'],
  when: ({ values }) => !!values[name],
  ...more,
});

export const reservationFields: KindLayout<FacilityReservation> = {
  reservation_status: { label: 'COMMON_FIELDS.STATUS', in: ['view'] },
  branch: {
    label: 'COMMON_PAGE_TITLES.PHYSICAL_LOCATION',
    control: 'select',
    pick: 0,
    required: true,
    locked: ofParent,
  },
  facility_type: {
    label: 'FACILITIES.FACILITY_TYPE',
    query: () => [['is_transactable', true]],
    missing: 'RESERVATIONS.NO_TYPE',
    required: true,
    locked: ofParent,
  },
  facility: { label: 'COMMON_PAGE_TITLES.FACILITY', locked: ofParent },
  reserved_by: { label: 'RESERVATIONS.RESERVED_BY' },
  event: {
    label: 'COMMON_PAGE_TITLES.EVENTS',
    query: () => [...stillToCome(), ['withoutMatches', true]],
    changed: ({ values }) => (values.event ? { iot_event: null } : undefined),
    locked: (context) => isBelow(context, 'event_name'),
    when: ({ mode, values }) => mode === 'create' || !!values.event,
  },
  iot_event: {
    label: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENTS',
    query: stillToCome,
    changed: ({ values }) => (values.iot_event ? { event: null } : undefined),
    when: (context) => (context.mode === 'create' ? !isBelow(context, 'event_name') : !!context.values.iot_event),
  },
  $served: {
    label: 'COMMON_FIELDS.DETAILS',
    control: () => import('./served-event.component.ts').then((file) => file.ServedEventComponent),
    in: ['create'],
    wide: true,
    when: ({ values }) => !!(values.event ?? values.iot_event),
    dependsOn: ['event', 'iot_event', '$zone'],
    derive: servedEventOf,
  },
  ...timeWindow<FacilityReservation>({
    start: 'start_datetime',
    end: 'end_datetime',
    zone: true,
    duration: { name: 'duration_in_mins', first: DEFAULT_DURATION, parts: true },
    step: DEFAULT_DURATION,
    fields: { $zone: { in: ['create'] } },
  }),
  check_in_datetime: onceSet('check_in_datetime', 'RESERVATIONS.CHECKED_IN'),
  check_out_datetime: onceSet('check_out_datetime', 'RESERVATIONS.CHECKED_OUT'),
  extend_time: onceSet('extend_time', 'RESERVATIONS.EXTENDED_BY', { view: { format: 'duration' } }),
  reason_extend: onceSet('reason_extend', 'RESERVATIONS.EXTEND_REASON'),
  reason_cancel: onceSet('reason_cancel', 'RESERVATIONS.CANCEL_REASON'),
  is_transactable: { label: 'FACILITIES.TRANSACTABLE', in: ['edit', 'view'], fixed: ['edit'] },
  notes: { label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea', wide: true },
};

export const createForm: FormDeclaration<FacilityReservation> = {
  codes,
  start: ({ me, parent }) => ({
    reserved_by: { user_profile_id: me, f_name: session.user?.f_name ?? '', l_name: session.user?.l_name ?? '' },
    ...(parent && 'event_name' in parent && timesOf(parent as Event)),
  }),
};

export const editForm: FormDeclaration<FacilityReservation> = {
  codes,
  // The record's own rule words it.
  fields: { end_datetime: { check: undefined } },
};

export const extendForm: FormVariant<FacilityReservation> = {
  saves: 'edit',
  label: 'COMMON_BUTTONS.BUTTON_EXTEND',
  right: 'EXTEND',
  action: 'extend',
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EXTEND',
  fields: {
    start_datetime: { locked: true, send: false, derive: ({ record }) => record?.start_datetime },
    end_datetime: {
      label: 'RESERVATIONS.NEW_END',
      checksAtOnce: false,
      check: ({ values, record }) =>
        isReversed(record?.end_datetime, values.end_datetime) ? `VALIDATION_MESSAGES.${NOT_LATER}` : undefined,
    },
    reason_extend: { in: ['edit'], when: () => true, required: true, control: 'search' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
};

export const copyForm: FormVariant<FacilityReservation> = {
  saves: 'create',
  label: 'COMMON_BUTTONS.BUTTON_CREATE',
  toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REBOOK',
  fields: { $zone: { when: () => false } },
  start: () => {
    const start_datetime = wholeMinute(new Date());
    return {
      start_datetime,
      end_datetime: endAfter(start_datetime, DEFAULT_DURATION),
      duration_in_mins: DEFAULT_DURATION,
    };
  },
};
