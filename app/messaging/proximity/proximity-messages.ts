/*
 * Declares proximity messages, which have a place, a validity and a link to a screen besides the
 * shared content. Coordinates are typed in two separate text fields: they are derived from the
 * stored pair when a record is opened, and put together again in the body when it is sent.
 * Creating and editing share one form, and editing adds a check of the period.
 */
import { isReversed } from '../../../domain/dates/time-window.ts';
import {
  proximityMessage,
  storedCoordinate,
  typedCoordinate,
  type ProximityMessage,
} from '../../../domain/messaging/proximity-message.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { END_BEFORE_START } from '../../../domain/records/period-rules.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { contentFields, messageForm, validityFields } from './message-fields.ts';

/**
 * Makes the text field for one half of the stored pair: place 0 is the latitude and 1 the
 * longitude.
 */
const coordinate = (label: string, place: number): KindField<ProximityMessage> => ({
  label,
  max: 20,
  // Reads from the record rather than from the form's values, so what is typed doesn't feed back
  // into the field. A new message has no record, hence the optional steps.
  derive: ({ record }) => typedCoordinate(record?.geo_coordinates?.[place]),
  dependsOn: [],
  locked: false,
});

const form = {
  ...messageForm,
  order: ['message_type', 'message_title'],
  // The order must match the places used above, latitude before longitude, or the two would be
  // swapped at the next opening. Each text passes through storedCoordinate, the counterpart of
  // typedCoordinate.
  body: ({ values }) => ({
    geo_coordinates: [0, 1].map((place) => storedCoordinate(valueAt(values, `$geo_coordinates.${place}`))),
  }),
} satisfies typeof messageForm;

/**
 * Rights are looked up under BEACON_MESSAGES although the page has its own name, so both kinds of
 * message are governed together. The names with a dollar sign are fields of the form alone; the
 * body turns them into geo_coordinates. Only editing carries the rule against an end before the
 * start. After a deletion from the view, the person stays there.
 */
export const proximityMessages = kind(proximityMessage, {
  page: 'PROXIMITY_MESSAGES',
  rightsPage: 'BEACON_MESSAGES',
  title: 'PROXIMITY_MESSAGES.PAGE',
  recordTitle: 'PROXIMITY_MESSAGES.PROXIMITY_MESSAGE',
  base: '/proximitymessages/beaconmessages',
  paths: { list: '/proximitymessages/beaconmessages/list' },
  module: 'beaconmessages',
  fields: {
    ...contentFields,
    message_description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...inSection<ProximityMessage>('PROXIMITY_MESSAGES.PLACE', {
      'beacon.beacon_id': { label: 'NEW_VARIABLES.BEACON_NAME' },
      'beacon.facility_type': { label: 'NEW_VARIABLES.ASSET_TYPE', pick: 0 },
      'beacon.facility': { label: 'RESERVATIONS.ASSET' },
      '$geo_coordinates.0': coordinate('NEW_VARIABLES.LATITUDE', 0),
      '$geo_coordinates.1': coordinate('NEW_VARIABLES.LONGITUDE', 1),
    }),
    ...validityFields,
    ...inSection<ProximityMessage>('PROXIMITY_MESSAGES.LINK', {
      'link_to_screen.screen_type': { label: 'PROXIMITY_MESSAGES.SCREEN_TYPE', pick: 0 },
      'link_to_screen.object_id': { label: 'PROXIMITY_MESSAGES.OBJECT_ID' },
      'link_to_screen.navigation_id': { label: 'PROXIMITY_MESSAGES.NAVIGATION_ID' },
      'link_to_screen.navigation_path': { label: 'PROXIMITY_MESSAGES.NAVIGATION_PATH' },
    }),
  },
  actions: {
    DELETE: { declined: 'reload', logAs: 'delete', view: { after: 'stay' } },
    EDIT: {},
    VIEW: {},
  },
  list: {
    columns: 'getProximityMessagesHeaders',
    lines: ['message_title', ['message_type', 'beacon.facility.facility_name'], ['start_datetime', 'end_datetime']],
    links: ['message_title'],
    empty: 'PROXIMITY_MESSAGES.EMPTY',
  },
  create: form,
  edit: {
    ...form,
    rules: [({ values }) => (isReversed(values.start_datetime, values.end_datetime) ? END_BEFORE_START : undefined)],
  },
  view: {},
});
