import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { endAfter } from '../../../domain/dates/time-window.ts';
import { ownsEvent } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { LoggerService } from '../../core/logger.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { type AttributeValue, valuesOf } from '../../framework/blocks/attribute-values.ts';
import { defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { FieldName } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import type { FormDeclaration, FormVariant, KindLayout } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { isOwnOnlineAddress, onlineAddressOf } from '../event-places.ts';
import { choosesOwner, copiedPeople, ownedByMe, peopleFields, plainPerson } from './people-fields.ts';
import { facilityAttributes, heldIn, placeFields, venueFields, windowFields } from './place-fields.ts';
import { CREATE_CODES, EDIT_CODES } from './refusal-texts.ts';
import { seatFields } from './seat-fields.ts';
import { timeFields } from './time-fields.ts';

const WEEK = 7 * 24 * 60;

const hasValue = (attribute: AttributeValue) => valuesOf(attribute).some((value) => value !== '');

export const eventFields: KindLayout<Event> = {
  event_name: {
    label: 'EVENTS.EVENT_NAME',
    in: ['create', 'edit'],
    // What the person has written into the other two stays.
    changed: ({ mode, values: { event_name: name, description, event_url: url, $lastName } }) => ({
      $lastName: name,
      ...((!description || description === $lastName) && { description: name }),
      // People have the link of a stored event already.
      ...(mode === 'create' && (!url || isOwnOnlineAddress(url)) && { event_url: onlineAddressOf(name ?? '') }),
    }),
  },
  privacy_type: { label: 'COMMON_FIELDS.TYPE', in: ['create', 'view'] },
  $seenBy: {
    ...shown('EVENTS.SEEN_BY', () => 'EVENTS.ONLY_INVITED'),
    in: ['create', 'edit'],
    when: ({ values }) => values.privacy_type?.lookup_name === 'PRIVATE',
    wide: true,
  },
  purpose: { label: 'EVENTS.PURPOSE', when: ({ mode, values }) => mode !== 'view' || !!values.purpose },
  description: { label: 'COMMON_FIELDS.DESCRIPTION', in: ['create', 'edit'] },
  event_image_path: { label: 'COMMON_BUTTONS.BUTTON_IMAGE', in: ['edit'], frame: 'free' },
  ...inSection<Event>('EVENTS.PEOPLE', peopleFields),
  ...inSection<Event>('EVENTS.WHEN', timeFields),
  ...inSection<Event>('EVENTS.WHERE', placeFields),
  ...inSection<Event>('EVENTS.WINDOWS', windowFields),
  ...facilityAttributes,
  ...inSection<Event>('COMMON_BLOCK_TITLES.ADDRESS_DETAILS', venueFields),
  ...inSection<Event>('EVENTS.SEATS_AND_FEE', seatFields),
  ...inSection<Event>('COMMON_BLOCK_TITLES.CONTACT_DETAILS', {
    $readers: { ...shown('FORMS.READERS', () => 'EVENTS.READERS'), in: ['create', 'edit'], wide: true },
    ...phoneFields<Event>('contact'),
    'contact.email': { label: 'COMMON_FIELDS.EMAIL' },
  }),
  attributes: {
    ...storedAttributes<Event>('EVENTS'),
    sendAs: (values: readonly AttributeValue[], { mode }) => ({
      eventAttributes: mode === 'edit' ? values.filter(({ _id }) => _id !== undefined) : [],
      newEventAttributes: values.filter((one) => (mode !== 'edit' || one._id === undefined) && hasValue(one)),
    }),
  },
};

export const createForm: FormDeclaration<Event> = {
  codes: CREATE_CODES,
  async start(context) {
    const facilityId = inject(ActivatedRoute).snapshot.queryParamMap.get('facilityId');
    const logger = inject(LoggerService);
    const logged = (operation: string) => (error: unknown) =>
      void logger.setLoggerError('EventCreateComponent', operation, error);
    const [owner, place] = await Promise.all([
      choosesOwner() ? undefined : ownedByMe(context).catch(logged('getOrganizers')),
      facilityId ? heldIn(facilityId, context).catch(logged('getFacilityRecordById')) : undefined,
    ]);
    const first = { invite_all: true, registration_fee: '0', seat_limit_buffer_percentage: 0 };
    return { ...first, currency: defaultCurrency(), ...owner, ...place };
  },
};

export const editForm: FormDeclaration<Event> = {
  title: ({ event_name }) => event_name,
  codes: EDIT_CODES,
  // The place is the event's, whoever runs it.
  fields: { organizer: { when: ({ record }) => !!record!.is_left, changed: undefined } },
  start: ({ record }) => ({
    $lastName: record!.event_name,
    organizer: plainPerson(record!.organizer),
    coordinators: record!.coordinators?.map(plainPerson),
  }),
};

const NOT_COPIED = /^(privacy_type|invit|\$invited|period|repeat_until|weekdays|settings\.|\$facility|event_image)/;

export const copyForm: FormVariant<Event> = {
  saves: 'create',
  label: 'COMMON_BUTTONS.BUTTON_COPY',
  right: 'COPY',
  title: ({ event_name }) => event_name,
  only: Object.keys(eventFields).filter((name) => !NOT_COPIED.test(name)) as FieldName<Event>[],
  fields: copiedPeople,
  start({ record, me }) {
    const model = record!;
    // The same weekday and time, in the first week to come.
    const weeks = Math.max(1, Math.ceil((Date.now() - Date.parse(model.start_datetime)) / (WEEK * 60_000)));
    const start_datetime = endAfter(model.start_datetime, weeks * WEEK);
    return {
      $lastName: model.event_name,
      organizer: choosesOwner() || ownsEvent(model, me) ? plainPerson(model.organizer) : null,
      coordinators: model.coordinators?.map(plainPerson),
      start_datetime,
      end_datetime: endAfter(start_datetime, model.duration),
      registration_close_datetime: null,
      create_group: false,
      event_group_name: '',
    };
  },
  body: ({ record, values }) => ({
    privacy_type: record!.privacy_type,
    invite_all: false,
    ...(values.facility && { settings: values.settings }),
  }),
};
