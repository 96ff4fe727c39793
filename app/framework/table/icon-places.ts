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

/** Others wait for it, so it is in sight however few rows offer it. */
const AWAITED: ReadonlySet<string> = new Set(['APPROVE', 'APPROVAL']);

const placeOf = ({ action }: RowAction): string => OPPOSITES[action] ?? action;
/** Actions of a list's own follow the catalogue's. */
const rankOf = (action: RowAction): number => {
  const at = rowActions.findIndex(({ key }) => key === action.key);
  return at < 0 ? rowActions.length : at;
};
/** Delete is looked for among the icons, and a switch shows how the record stands. */
const isVital = ({ action, control }: RowAction): boolean => action === 'DELETE' || control === 'switch';
const urgencyOf = (action: RowAction): number => (isVital(action) ? 0 : action.inTable ? 1 : 2);

/** Switches show their state even where it can't be changed. */
export const usableOf = (controls: readonly RowControl[]): RowControl[] =>
  controls.filter(({ isInert, action }) => !isInert || action.control === 'switch');

interface IconPlace {
  /** By `placeOf`; no row offers two of them. */
  readonly actions: ReadonlySet<string>;
  readonly sample: RowControl;
}
interface OfferedPlace extends IconPlace {
  readonly actions: Set<string>;
  /** How many rows offer it. */
  readonly count: number;
}
/** What rows have beside their menu, and where. */
export type IconPlaces = readonly IconPlace[];

const offers = (row: readonly RowControl[], names: ReadonlySet<string>): boolean =>
  row.some(({ action }) => names.has(placeOf(action)));

/** Whether no row offers what both places hold. */
const areApart = (rows: readonly (readonly RowControl[])[], one: IconPlace, other: IconPlace): boolean =>
  !rows.some((row) => offers(row, one.actions) && offers(row, other.actions));

/** Joins what the catalogue marks for tables where rows offer one of it each: one survey is edited, the next answered. */
function joined(rare: readonly OfferedPlace[], rows: readonly (readonly RowControl[])[]): OfferedPlace[] {
  const places: OfferedPlace[] = [];
  for (const one of rare.filter(({ sample: { action } }) => action.inTable && !isVital(action))) {
    const at = places.findIndex((other) => areApart(rows, one, other));
    const { actions = [], sample = one.sample, count = 0 } = places[at] ?? {};
    const place = { actions: new Set([...actions, ...one.actions]), sample, count: count + one.count };
    places.splice(at < 0 ? places.length : at, 1, place);
  }
  return places.filter(({ actions }) => actions.size > 1);
}

/**
 * The few places that all rows of a table have at hand, so that an action never changes its place. They go to what most
 * rows offer. What fewer offer comes behind it, where places are left, and shares them with what other rows offer
 * instead. Places that were given before stay as they are.
 */
export function placesIn(all: readonly (readonly RowControl[])[], given: IconPlaces = []): IconPlaces {
  const rows = all.map(usableOf);
  const offered = [...Map.groupBy(rows.flat(), ({ action }) => placeOf(action))]
    .filter(([name]) => !given.some(({ actions }) => actions.has(name)))
    .map(([name, controls]) => ({ actions: new Set([name]), sample: controls[0]!, count: controls.length }))
    .sort((a, b) => rankOf(a.sample.action) - rankOf(b.sample.action));
  const isCommon = ({ count, sample }: OfferedPlace) => count * 2 > rows.length || AWAITED.has(sample.action.action);
  const seldom = offered.filter((one) => !isCommon(one));
  const pairs = joined(seldom, rows).filter(isCommon);
  const rare = seldom.filter(({ actions: [name] }) => !pairs.some(({ actions }) => actions.has(name!)));
  const common = [...offered.filter(isCommon), ...pairs].toSorted(
    (a, b) => rankOf(a.sample.action) - rankOf(b.sample.action),
  );
  const chosen = [
    ...common.toSorted((a, b) => urgencyOf(a.sample.action) - urgencyOf(b.sample.action)),
    ...rare.toSorted((a, b) => b.count - a.count || +b.sample.action.inTable - +a.sample.action.inTable),
  ].slice(0, MOST - given.length);
  const shared = [...rare, ...common].filter((one) => chosen.includes(one) && !isVital(one.sample.action));
  // Nothing that comes later may stand where something else has just been pressed.
  const others = given.length ? [] : rare.filter((one) => !chosen.includes(one) && !isVital(one.sample.action));
  for (const other of others) {
    const place = shared.find((one) => areApart(rows, one, other));
    for (const name of other.actions) place?.actions.add(name);
  }
  return [...given, ...[...common, ...rare].filter((one) => chosen.includes(one))];
}

interface PlacedControl {
  /** Tells the buttons apart that share a place, so that one doesn't take over the other's focus. */
  readonly name: string | number;
  readonly sample: RowControl;
  readonly control?: RowControl;
}

/** A row's control in each place, if it has one. */
export const controlsAt = (places: IconPlaces, controls: readonly RowControl[]): PlacedControl[] => {
  const usable = usableOf(controls);
  return places.map(({ actions, sample }, at) => {
    // The place's first action keeps it in a later row that offers several.
    const control = [...actions].map((name) => usable.find(({ action }) => placeOf(action) === name)).find(Boolean);
    return { name: control ? placeOf(control.action) : at, sample, control };
  });
};
