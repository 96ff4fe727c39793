import { type RowAction, rowActions } from '../../../domain/row-actions/row-actions.ts';
import type { RowControl } from './row-control.ts';

const MOST = 4;
/** No row offers both, so they share a place: what has just been done can be undone where it was done. */
const OPPOSITES: Readonly<Record<string, string>> = {
  INACTIVATE: 'ACTIVATE',
  UNREAD: 'READ',
  UNLIKE: 'LIKE',
  CHECKOUT: 'CHECKIN',
  REMOVE_COORDINATOR: 'MAKE_COORDINATOR',
};

const placeOf = ({ action }: RowAction): string => OPPOSITES[action] ?? action;
/** Actions of a list's own follow the catalogue's. */
const rankOf = (action: RowAction): number => {
  const at = rowActions.findIndex(({ key }) => key === action.key);
  return at < 0 ? rowActions.length : at;
};
/** Delete is looked for among the icons, and never in the menu of some rows only. */
const urgencyOf = ({ action, inTable }: RowAction): number => (action === 'DELETE' ? 0 : inTable ? 1 : 2);

/** Switches show their state even where it can't be changed. */
export const usableOf = (controls: readonly RowControl[]): RowControl[] =>
  controls.filter(({ isInert, action }) => !isInert || action.control === 'switch');

/** What rows offer beside their menu, and where: each place has a control as its sample. */
export type IconPlaces = ReadonlyMap<string, RowControl>;

/** All that the rows offer, by its place. What earlier rows of the same list have offered keeps its place. */
export function offeredIn(rows: readonly (readonly RowControl[])[], earlier: IconPlaces = new Map()): IconPlaces {
  const offered = new Map(earlier);
  for (const control of rows.flatMap(usableOf)) {
    const place = placeOf(control.action);
    if (!offered.has(place)) offered.set(place, control);
  }
  return offered;
}

/** The few that all rows of a table have at hand, in the catalogue's order. */
export function chosenOf(offered: IconPlaces): IconPlaces {
  const inOrder = [...offered].sort(([, a], [, b]) => rankOf(a.action) - rankOf(b.action));
  const first = inOrder.toSorted(([, a], [, b]) => urgencyOf(a.action) - urgencyOf(b.action)).slice(0, MOST);
  return new Map(inOrder.filter((entry) => first.includes(entry)));
}

/** A row's control in each place, if it has one. */
export const controlsAt = (
  places: IconPlaces,
  controls: readonly RowControl[],
): { place: string; sample: RowControl; control?: RowControl }[] => {
  const usable = usableOf(controls);
  return [...places].map(([place, sample]) => ({
    place,
    sample,
    control: usable.find(({ action }) => placeOf(action) === place),
  }));
};
