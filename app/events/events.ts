import { inject } from '@angular/core';
import { listPageNamesEnum } from '../../domain/constants/list-page-names.ts';
import { displayStatusOf, isOpenEvent } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { RecordLookups } from '../core/records/record-lookups.ts';
import { actions, enterprise, figure, fixed, lookup, text } from '../framework/columns/column.ts';
import { kind } from '../framework/kinds/kind.ts';
import { eventActions, isGuest } from './event-actions.ts';
import { EventTexts, fullName } from './event-texts.ts';
import { NotificationService } from '../notifications/index.ts';
import { copyForm, createForm, editForm, eventFields } from './form/event-forms.ts';
import { stateCell } from '../framework/table/record-state.ts';

const texts = () => inject(EventTexts);
const statusOf = (one: Event, now: Date) =>
  one.is_enabled
    ? stateCell(texts().status(one, now), displayStatusOf(one, now))
    : stateCell(texts().text('LISTS.INACTIVE'), 'INACTIVE');
const isInvited = (one: Event, now: Date) =>
  one.eventRegistrationData?.registration_status_field === 'is_invited' && isOpenEvent(one, now);
const isSignedIn = () => !isGuest();

export const events = kind(event, {
  title: 'COMMON_PAGE_TITLES.EVENTS',
  recordTitle: 'COMMON_PAGE_TITLES.EVENT',
  base: '/events/events',
  paths: { list: '/events/events/list' },
  fields: eventFields,
  actions: eventActions,
  list: {
    columns: [
      enterprise,
      text('event_name', 'COMMON_PAGE_TITLES.EVENT'),
      text('organizer.f_name', 'EVENTS.EVENT_OWNER'),
      text('address.venue', 'COMMON_ADDRESS_BLOCK.VENUE'),
      figure('start_datetime', 'COMMON_FIELDS.START_DATE'),
      figure('duration', 'COMMON_FIELDS.DURATION'),
      lookup('privacy_type', 'COMMON_FIELDS.TYPE'),
      fixed(text('statusDisplay', 'COMMON_FIELDS.STATUS')),
      actions(),
    ],
    cells: {
      'organizer.f_name': ({ organizer }) => fullName(organizer),
      'address.venue': (one) => texts().place(one),
      start_datetime: (one) => texts().moment(one.start_datetime),
      duration: ({ duration }) => texts().duration(duration),
      statusDisplay: (one, { now }) =>
        isInvited(one, now) ? stateCell(texts().standing(one, now), 'INVITED') : statusOf(one, now),
      'status.line': (one, { now }) => statusOf(one, now),
      'status.own': (one, { now }) => texts().standing(one, now),
    },
    lines: ['event_name', ['start_datetime', 'address.venue'], ['status.line', 'status.own']],
    links: ['event_name'],
    picture: ({ event_image_path: folder, event_image_name: file }) =>
      folder && file ? `${folder}/${file}` : undefined,
    rowPage: listPageNamesEnum.EVENTS,
    empty: 'EVENTS.NONE',
    tabs: [
      {
        label: 'COMMON_PAGE_TITLES.EVENTS',
        query: [
          ['status', 'ACTIVE'],
          ['own', true],
        ],
        when: isSignedIn,
      },
      { label: 'EVENTS.REQUESTED_EVENTS', query: [['status', 'REQUESTED']], when: isSignedIn },
      { label: 'EVENTS.OTHER_EVENTS', query: [['status', 'OTHERS']], when: isSignedIn },
      { label: 'COMMON_PAGE_TITLES.EVENTS', query: [['status', 'OTHERS']], when: isGuest },
    ],
    calendar: {
      title: (one, { now }) => (one.is_canceled ? `${texts().status(one, now)}: ${one.event_name}` : one.event_name),
    },
    live: () => inject(NotificationService).changesOf('EVENTS'),
    async startView({ me }) {
      if (isGuest()) return undefined;
      return (await inject(RecordLookups).getUserProfileDetails(me)).default_view ? 'CALENDAR_VIEW' : undefined;
    },
  },
  create: createForm,
  edit: editForm,
  variants: { copy: copyForm },
});
