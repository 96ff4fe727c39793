import { expect, it } from 'vitest';
import { rowActions } from '../../../domain/row-actions/row-actions.ts';
import { chosenOf, controlsAt, offeredIn } from './icon-places.ts';
import type { RowControl } from './row-control.ts';

const row = (...names: string[]): RowControl[] =>
  names.map((name) => ({ action: rowActions.find(({ key }) => key === name)!, label: name, name, isInert: false }));
const placesOf = (...rows: RowControl[][]) => chosenOf(offeredIn(rows));
const namesAt = (places: ReturnType<typeof placesOf>, controls: RowControl[]) =>
  controlsAt(places, controls).map(({ control }) => control?.name);

it('gives an action the same place in all rows, and leaves that empty where a row lacks it', () => {
  const [person, own, stranger] = [
    row('VIEW', 'EDIT', 'ACTIVATE', 'DELETE', 'MESSAGE', 'VOIPCALL'),
    row('VIEW', 'EDIT', 'DELETE'),
    row('VIEW', 'INACTIVATE', 'MESSAGE', 'VOIPCALL'),
  ];
  const places = placesOf(stranger, own, person);
  expect(namesAt(places, person)).toEqual(['VIEW', 'EDIT', 'ACTIVATE', 'DELETE']);
  expect(namesAt(places, own)).toEqual(['VIEW', 'EDIT', undefined, 'DELETE']);
  // What turns a record on again stands where it was turned off.
  expect(namesAt(places, stranger)).toEqual(['VIEW', undefined, 'INACTIVATE', undefined]);
});

it('keeps the place of what no row offers any longer', () => {
  const before = offeredIn([row('VIEW', 'CHECKBOX2', 'CANCELLED')]);
  const after = row('VIEW', 'CANCELLED');
  expect(namesAt(chosenOf(offeredIn([after], before)), after)).toEqual(['VIEW', undefined, 'CANCELLED']);
});
