/*
 * Builds the row of buttons in a marker's popup and carries out what they ask for. The record, the
 * page address and the session decide through `buttonStates` which record buttons appear and which
 * of them can be pressed. A press on one of these stores the values that `popupActions` makes from
 * the record and then shows the spinner. The route button comes first, is always enabled, and
 * hands the marker on to `routeTo` instead.
 */
import {
  buttonStates,
  popupActions,
  type BarCase,
  type ButtonState,
  type RecordButton,
} from '../../../../domain/maps/action-bar.ts';
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import type { PopupRecord } from '../../../../domain/maps/popup-record.ts';
import { session } from '../../../core/session/session.ts';
import { showSpinner } from '../app-window.ts';
import { button, element } from '../dom.ts';
import { page } from '../page-state.ts';
import { getAllUrlParams, label, store, type LabelName } from '../storage.ts';
import { routeTo } from './directions.ts';

type Look = readonly [action: keyof typeof popupActions, icon: string, text: LabelName];

/**
 * The order here is the order on screen, because `Object.entries` keeps the order in which such
 * keys were written.
 */
const BUTTONS: Readonly<Record<RecordButton, Look>> = {
  reservefleet: ['reserveFleet', 'calendar-plus', 'reserve'],
  checkin: ['checkedin', 'right-to-bracket', 'checkin'],
  checkout: ['checkedout', 'right-from-bracket', 'checkout'],
  extend: ['extendevent', 'clock', 'extend'],
  updatereservation: ['updateReservation', 'pen', 'update'],
  cancel: ['cancel', 'calendar-xmark', 'cancel'],
  sendreq: ['sendreq', 'paper-plane', 'sendrequest'],
  invite: ['invitemembers', 'user-plus', 'invite'],
  message: ['message', 'comment', 'message'],
  call: ['call', 'phone', 'call'],
};

function barButton(id: string, icon: string, text: string, state: ButtonState, onClick: () => void) {
  const made = button(state, onClick, element('i', `fas fa-${icon}`), element('span', '', text));
  return Object.assign(made, { id, title: text, disabled: state !== 'enabled' });
}

function handOver(action: Look[0], record: PopupRecord): void {
  for (const [key, value] of Object.entries(popupActions[action](record))) store(key, value);
  showSpinner();
}

/** The route needs the marker's floor, and its point as a kiosk has turned it. */
function locate(record: PopupRecord, { facilityId, geometry, properties, turnedBy }: MapFeature): void {
  // When the server's reply can't be read the record is an empty object, which has neither field,
  // so no route starts and the popup stays open.
  if (!record.geometry && !record._id) return;
  page.infopopup?.remove();
  page.currentFloor = properties.level;
  // The marker's four fields follow the spread, so they win over fields of the same name in the
  // record.
  routeTo({ ...record, facilityId, geometry, properties, turnedBy });
}

export function actionBar(about: Pick<BarCase, 'record' | 'hasSeveral' | 'parentchild'>, feature: MapFeature) {
  const { pn, fp } = getAllUrlParams();
  const states = buttonStates({
    ...about,
    pn,
    fp,
    me: session.me,
    role: session.role,
  });
  const buttons = Object.entries(BUTTONS).map(([id, [action, icon, text]]) => {
    const state = states[id as RecordButton];
    // Without a state there is no button at all, whereas a state other than 'enabled' still shows
    // one that can't be pressed.
    return state && barButton(id, icon, label(text), state, () => handOver(action, about.record));
  });
  const toRoute = () => locate(about.record, feature);
  const locateButton = barButton('locatebutton', 'diamond-turn-right', label('locateplace'), 'enabled', toRoute);
  return Object.assign(element('div', '', locateButton, ...buttons), { id: 'actionicons' });
}
