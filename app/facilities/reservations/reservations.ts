import { inject } from '@angular/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { event } from '../../../domain/events/event.ts';
import { isReservable, reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount, under } from '../../framework/kinds/mount.ts';
import { ListState } from '../../framework/lists/list-state.ts';
import { FieldTexts } from '../../framework/views/field-texts.ts';
import { reservationActions } from './reservation-actions.ts';
import { copyForm, createForm, editForm, extendForm, reservationFields } from './reservation-forms.ts';
import { stateCell } from '../../framework/table/record-state.ts';

const BASE = '/facilityreservations/reservations';

export const reservations = kind(reservation, {
  title: 'COMMON_PAGE_TITLES.FACILITY_RESERVATIONS',
  recordTitle: 'COMMON_PAGE_TITLES.FACILITY_RESERVATION',
  base: BASE,
  paths: { list: `${BASE}/list`, view: `${BASE}/:id/view/VIEW` },
  module: 'facilityreservations',
  fields: reservationFields,
  actions: reservationActions,
  list: {
    columns: 'getReservationsColumnHeaders',
    rowPage: listPageNamesEnum.RESERVATIONS,
    cells: {
      'reserved_by.f_name': ({ reserved_by: { f_name, l_name } }) => `${f_name} ${l_name}`,
      duration_in_mins: (one) => inject(FieldTexts).ofValue(one.duration_in_mins, 'duration').text,
      statusDisplay: ({ reservation_status: status }) =>
        stateCell(inject(FieldTexts).ofValue(status, 'lookup').text, status.lookup_name),
    },
    links: ['facility.facility_name'],
    lines: [
      ['facility.facility_name', 'event.event_name', 'iot_event.iot_event_name'],
      ['start_datetime', 'duration_in_mins'],
      ['reserved_by.f_name', 'reservation_status'],
    ],
    picture: () => undefined,
    empty: 'RESERVATIONS.NONE',
    tabs: [
      { label: 'RESERVATIONS.RESERVED', name: 'RESERVED' },
      { label: 'RESERVATIONS.CHECKED_IN', name: 'CHECKED_IN' },
      { label: 'COMMON_FIELDS.CLOSED', name: 'CLOSED' },
    ],
    // Of what is over, the latest comes first.
    query: ({ tab }) =>
      tab === 'CLOSED' && !inject(ListState).listing.sortOrderColumn ? [['sort', 'start_datetime$-1']] : [],
    calendar: {
      title: ({ facility: place, reserved_by: holder }) => `${place.facility_name} · ${holder.f_name}`,
    },
  },
  create: createForm,
  edit: editForm,
  variants: { extend: extendForm, copy: copyForm },
  view: {},
});

/** Below a parent, only the list and the create page have the parent's id in their address. */
function pathsBelow(parents: string, prefix: string) {
  const path = (id: string, page: string) => `/${parents}/${id}/facilityreservations/${prefix}-${page}`;
  return {
    base: `/${parents}/:parentId/facilityreservations`,
    paths: {
      create: path(':parentId', 'create'),
      view: path(':id', 'view/VIEW'),
      edit: path(':id', 'edit'),
      extend: path(':id', 'extend'),
      copy: path(':id', 'rebook'),
    },
  };
}

/** The route's guard asks before the facility is read. */
const mayTakeReservations = (place: unknown) => !place || isReservable(place as Facility);

export const reservationsOfFacility = mount(reservations, {
  ...pathsBelow('facilities', 'facilityreservation'),
  page: 'FACILITY_RESERVATIONS',
  rightsPage: 'RESERVATIONS',
  parent: under(facility, {
    key: 'facility.facility_id',
    values: ({ _id, facility_name, branch, facility_type }) => ({
      branch,
      facility_type,
      facility: { facility_id: _id, facility_name },
    }),
  }),
  list: {
    create: ({ can, parent }) => can('CREATE') && mayTakeReservations(parent),
    empty: ({ parent }) => `RESERVATIONS.${mayTakeReservations(parent) ? 'NONE' : 'NOT_RESERVABLE'}`,
  },
});

export const reservationsOfEvent = mount(reservations, {
  ...pathsBelow('events', 'eventreservation'),
  page: 'EVENT_RESERVATIONS',
  rightsPage: 'RESERVATIONS',
  parent: under(event, {
    key: 'event.event_id',
    values: ({ _id, event_name }) => ({ event: { event_id: _id, event_name } }),
  }),
});
