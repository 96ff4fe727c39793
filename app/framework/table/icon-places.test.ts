/*
 * Runs lists of rows through `placesIn` and then `controlsAt`, and compares the icons that each
 * row ends up with. Rows are written as strings of catalogue keys and results as strings with a
 * dash for an empty place, so a case shows both the choice of icons and their positions. The table
 * covers a first choice of places; the last test hands earlier places back in.
 */
import { expect, it } from 'vitest';
import { rowActions } from '../../../domain/row-actions/row-actions.ts';
import { controlsAt, type IconPlaces, placesIn } from './icon-places.ts';
import type { RowControl } from './row-control.ts';

/**
 * Each name has to be a key of the catalogue: an unknown one gives an undefined action, on which
 * `placesIn` throws. No control is inert, so `usableOf` drops none.
 */
const row = (names: string): RowControl[] =>
  names
    .split(' ')
    .map((name) => ({ action: rowActions.find(({ key }) => key === name)!, label: name, name, isInert: false }));
const shown = (places: IconPlaces, controls: RowControl[]) =>
  controlsAt(places, controls)
    .map(({ control }) => control?.name ?? '-')
    .join(' ');

/**
 * EDIT, INACTIVATE and DELETE are in this row alone. With one such row among three they count 1,
 * and 1 * 2 is not over 3, so they are rare; with two of three, 2 * 2 is, and they compete with
 * the rest.
 */
const OWN = row('VIEW EDIT INACTIVATE GROUP_POST DELETE MESSAGE VOIPCALL');
const FOREIGN = row('VIEW GROUP_POST MESSAGE VOIPCALL');

it.each([
  ['one own record among others', [OWN, FOREIGN, FOREIGN], ['VIEW GROUP_POST MESSAGE VOIPCALL']],
  ['most are own', [OWN, OWN, FOREIGN], ['VIEW EDIT INACTIVATE DELETE', 'VIEW - - -']],
  [
    'places that are left, behind what most rows offer',
    [row('VIEW DONATE'), row('VIEW EDIT INACTIVATE DONATE'), row('VIEW DONATE')],
    ['VIEW DONATE - -', 'VIEW DONATE EDIT INACTIVATE'],
  ],
  [
    'an approval',
    [row('VIEW DOWNLOAD EDIT REFRESH APPROVAL'), row('VIEW DOWNLOAD'), row('VIEW DOWNLOAD')],
    ['VIEW DOWNLOAD APPROVAL EDIT', 'VIEW DOWNLOAD - -'],
  ],
  [
    // What turns a record on again stands where it was turned off.
    'opposites',
    [row('VIEW ACTIVATE MESSAGE'), row('VIEW INACTIVATE MESSAGE')],
    ['VIEW ACTIVATE MESSAGE', 'VIEW INACTIVATE MESSAGE'],
  ],
  [
    'what no row offers together shares a place',
    [
      row('VIEW LOCATE ACCEPT_INVITE REJECT_INVITE'),
      row('VIEW EDIT ACTIVATE INVITE'),
      row('VIEW LOCATE ACTIVATE REBOOK'),
      row('VIEW LOCATE'),
    ],
    [
      'VIEW LOCATE ACCEPT_INVITE REJECT_INVITE',
      'VIEW INVITE EDIT ACTIVATE',
      'VIEW LOCATE REBOOK ACTIVATE',
      'VIEW LOCATE - -',
    ],
  ],
  [
    'what the table is for, though each row offers another',
    [row('VIEW EDIT CHECKBOX CANCELLED DELETE'), row('VIEW RESPONSE CHECKBOX CANCELLED DELETE')],
    ['VIEW EDIT CHECKBOX DELETE', 'VIEW RESPONSE CHECKBOX DELETE'],
  ],
  [
    'but for Delete',
    [row('VIEW EDIT ACTIVATE INVITE DELETE'), row('VIEW LOCATE DONATE REBOOK'), row('VIEW'), row('VIEW')],
    ['VIEW EDIT ACTIVATE DELETE', 'VIEW DONATE LOCATE -', 'VIEW - - -'],
  ],
])('gives its few icons to what most rows offer: %s', (_case, rows, expected) => {
  const places = placesIn(rows);
  // Rows that look alike are merged and both sides sorted, so a case lists each distinct look
  // once, in any order.
  expect([...new Set(rows.map((one) => shown(places, one)))].toSorted()).toEqual(expected.toSorted());
});

it('moves no icon when rows change or others come', () => {
  const before = placesIn([row('VIEW CHECKBOX2 CANCELLED')]);
  const called = row('VIEW CANCELLED');
  // CHECKBOX2 keeps its place though the row lacks it; closing the gap would move CANCELLED under
  // a finger aimed elsewhere.
  expect(shown(placesIn([called], before), called)).toBe('VIEW - CANCELLED');
  // Only a free place is given away.
  expect(shown(placesIn([OWN, OWN], before), OWN)).toBe('VIEW - - DELETE');
});
