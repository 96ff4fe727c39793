/*
 * Declares beacon messages for the administration pages: fields, actions, list and forms. A switch
 * decides whether a message belongs to a beacon or to an asset, and the place fields follow it.
 * Content, validity and the handling of files come from the parts shared with proximity messages.
 */
import { proximityMessage, type ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { contentFields, messageForm, validityFields } from './message-fields.ts';

/** Asked for in one position of the promotion switch. It is sent in both, so that what was stored stays. */
const askedWhen = (isPromotion: boolean) => ({
  // Viewing shows the fields of both positions. On forms a switch that was never set counts as
  // off: with beacon_promotion undefined, the asset type and the asset are asked for and the
  // beacon isn't.
  when: ({ values, mode }: FormContext<ProximityMessage>) =>
    mode === 'view' || !!values.beacon_promotion === isPromotion,
  required: true,
  send: true,
});

/**
 * One object serves creating and editing, so both hand over files alike and are tracked under the
 * same name.
 */
const form = { ...messageForm, track: 'BEACON_MESSAGES' } as const;

/**
 * The place section comes first because its switch steers the three fields below it. Unlike the
 * other two actions, VIEW is kept off the sheet.
 */
export const beaconMessages = kind(proximityMessage, {
  title: 'COMMON_PAGE_TITLES.BEACON_MESSAGES',
  recordTitle: 'COMMON_PAGE_TITLES.BEACON_MESSAGE',
  base: '/admin/beaconmessages',
  paths: { list: '/admin/beaconmessages/list' },
  fields: {
    ...inSection<ProximityMessage>('PROXIMITY_MESSAGES.PLACE', {
      beacon_promotion: { label: 'NEW_VARIABLES.BEACON_PROMOTIONS', wide: true },
      'beacon.beacon_id': { label: 'NEW_VARIABLES.BEACON_NAME', ...askedWhen(true) },
      'beacon.facility_type': { label: 'NEW_VARIABLES.ASSET_TYPE', ...askedWhen(false) },
      'beacon.facility': { label: 'RESERVATIONS.ASSET', ...askedWhen(false) },
    }),
    ...inSection<ProximityMessage>('COMMON_PAGE_TITLES.MESSAGE', contentFields),
    ...validityFields,
  },
  actions: { DELETE: { declined: 'reload', logAs: 'delete' }, EDIT: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getBeaconMessagesHeaders',
    lines: ['message_title', ['message_type', 'beacon.beacon_name'], ['start_datetime', 'end_datetime']],
    links: ['message_title'],
    empty: 'PROXIMITY_MESSAGES.EMPTY',
  },
  create: form,
  edit: form,
  view: {},
});
