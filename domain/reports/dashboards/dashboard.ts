/*
 * Declares the dashboard record, whose widgets lie on one grid for each device type, and the
 * layout logic around it. Merging a move compares layouts of different moments: the one that was
 * read, the moved one and the stored one. One function tells a conflict, one puts the new places
 * into the stored layout, and one settles overlaps. They look widgets up by device type name and
 * widget id, and return new layouts instead of changing their arguments.
 */
import { flag, lines, list, lookup, number, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import { valueAt } from '../../records/paths.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { isUnchanged, NOT_VALID } from '../../records/rules.ts';
import { valueOf, type PlacedParameter } from '../parameter-values.ts';
import { groupFor, withGroupsFor, type DeviceGroup } from './device-groups.ts';

/** In cells, counted from 0. */
export interface GridPosition {
  x: number;
  y: number;
  cols: number;
  rows: number;
}

export interface DashboardWidget extends GridPosition {
  /**
   * Unique within one device type's group; the same widget may stand in several groups, at a
   * different place in each.
   */
  widget_id: number;
  widget_name: string;
  widget_description?: string;
  widget_enabled: boolean;
  /** Of the definition, as they read when it was chosen. */
  widget_createdAt?: string;
  widget_updatedAt?: string;
  widget_username?: string;
  widget_params?: PlacedParameter[];
  createdAt?: string;
  updatedAt?: string;
}

export interface DashboardDeviceWidgets extends DeviceGroup {
  widgets: DashboardWidget[];
}

export interface Dashboard extends TenantRecord {
  dashboard_name: string;
  description: string;
  dashboard_type: LookupRef[];
  is_enabled: boolean;
  widgets: DashboardDeviceWidgets[];
}

/** Columns and rows of a grid, and the cells of one widget. */
export const [GRID_SIZE, LARGEST_AREA] = [100, 2500];
/**
 * Counted in characters of the parameters' JSON text, for one widget.
 */
const MOST_PARAMETERS_LENGTH = 20_000;
/** The parameter that ties a dashboard to an event. */
export const EVENT_PARAMETER = 'event';

/**
 * The far edge may touch the grid's end: x 90 with 10 columns fits, with 11 it does not. The area
 * is a limit of its own: 50 by 50 cells are just allowed, 100 by 26 are not.
 */
export const fitsGrid = ({ x, y, cols, rows }: GridPosition): boolean =>
  [x, y, cols, rows].every(Number.isInteger) &&
  Math.min(x, y, cols - 1, rows - 1) >= 0 &&
  Math.max(x + cols, y + rows) <= GRID_SIZE &&
  cols * rows <= LARGEST_AREA;
const hasSoundParameters = ({ widget_params = [] }: DashboardWidget): boolean =>
  JSON.stringify(widget_params).length <= MOST_PARAMETERS_LENGTH &&
  widget_params.every((one) =>
    ['parameter_name', 'parameter_type.lookup_name'].every((path) => typeof valueAt(one, path) === 'string'),
  );

/**
 * Leaves out all but the four numbers, so that comparing or merging places never touches a
 * widget's name, parameters or dates.
 */
export const positionOf = ({ x, y, cols, rows }: GridPosition): GridPosition => ({ x, y, cols, rows });

/** A widget as the same device type's group has it. */
export const placedIn = (
  groups: readonly DashboardDeviceWidgets[] | undefined,
  { device_type }: DeviceGroup,
  id: number,
): DashboardWidget | undefined =>
  groupFor(groups, device_type.lookup_name)?.widgets.find(({ widget_id }) => widget_id === id);

/**
 * The size counts as well as the corner, so a widget that was only resized is no longer at its
 * place.
 */
const isAt = (one: GridPosition, other: GridPosition) => isUnchanged(positionOf(one), positionOf(other));

/** Whether somebody else has meanwhile put one of the moved widgets at another place. */
export const areOvertaken = (
  moved: readonly DashboardDeviceWidgets[],
  read: readonly DashboardDeviceWidgets[],
  stored: readonly DashboardDeviceWidgets[],
): boolean =>
  moved.some((group) =>
    group.widgets.some((own) => {
      // A widget that is missing from either layout, being new or taken away, is no conflict. Nor
      // is one that the other person has put exactly where it is going now.
      const [before, now] = [read, stored].map((groups) => placedIn(groups, group, own.widget_id));
      return !!before && !!now && !isAt(before, now) && !isAt(own, now);
    }),
  );

/** The stored layout with the moved widgets at their new places. */
export const withMoved = (
  stored: readonly DashboardDeviceWidgets[],
  moved: readonly DashboardDeviceWidgets[],
): DashboardDeviceWidgets[] =>
  stored.map((group) => ({
    ...group,
    widgets: group.widgets.map((one) => {
      // Only the place is taken over, so other fields that were stored meanwhile survive. Since
      // the stored widgets are walked, a moved one that is no longer among them is left out.
      const own = placedIn(moved, group, one.widget_id);
      return own ? { ...one, ...positionOf(own) } : one;
    }),
  }));

/**
 * The comparisons are strict, so widgets that only touch do not overlap: one at x 0 with 2 columns
 * leaves x 2 free.
 */
const overlap = (one: GridPosition, other: GridPosition): boolean =>
  one.x < other.x + other.cols &&
  other.x < one.x + one.cols &&
  one.y < other.y + other.rows &&
  other.y < one.y + one.rows;

/**
 * The layout in which a widget that was moved onto one that has stood there `before`, as somebody else may have put it
 * there meanwhile, takes the next free place below.
 */
export const withRoom = (
  groups: readonly DashboardDeviceWidgets[],
  before: readonly DashboardDeviceWidgets[],
): DashboardDeviceWidgets[] =>
  groups.map((group) => {
    // A widget that is new in this layout has no old place and counts as moved.
    const standsStill = (one: DashboardWidget) => {
      const old = placedIn(before, group, one.widget_id);
      return !!old && isAt(old, one);
    };
    // Holds the widget objects themselves. That works because the loop below replaces only widgets
    // that are not in this set.
    const still = new Set(group.widgets.filter(standsStill));
    const widgets = [...group.widgets];
    for (const [i, one] of widgets.entries()) {
      // Moved widgets give way only to those that stand still. Two moved ones that overlap each
      // other are both left where they are.
      if (still.has(one) || ![...still].some((other) => overlap(one, other))) continue;
      // Read from the working copy, so widgets that this loop has already shifted count at their
      // new places.
      const others = widgets.filter((other) => other !== one);
      // The column is kept and the rows are tried downwards, going on at the top: from y 98 come
      // 99, 0, 1 and so on. fitsGrid then rules out places where the widget would stick out below.
      const places = Array.from({ length: GRID_SIZE }, (_, down) => ({ ...one, y: (one.y + down) % GRID_SIZE }));
      // With no free place in its columns the widget keeps its own, overlap included.
      widgets[i] = places.find((place) => fitsGrid(place) && !others.some((other) => overlap(place, other))) ?? one;
    }
    return { ...group, widgets };
  });

export const eventOf = ({ widgets }: Dashboard): number | undefined =>
  eventIn(widgets.flatMap((group) => group.widgets));

export function eventIn(widgets: readonly DashboardWidget[]): number | undefined {
  const parameters = widgets.flatMap(({ widget_params = [] }) => widget_params);
  const named = parameters.filter(({ parameter_name }) => parameter_name === EVENT_PARAMETER);
  // A missing value becomes NaN and an empty one 0. Neither is above 0, so the search goes on to
  // the next widget's parameter.
  return named.map((one) => Number(valueOf(one))).find((id) => id > 0);
}

/**
 * Bounds for each number alone. x 99 with 2 columns passes both, and only the fitsGrid rule
 * refuses the sum.
 */
const [extent, offset] = [
  { min: 1, max: GRID_SIZE },
  { min: 0, max: GRID_SIZE - 1 },
];

/** The widgets of one device type. */
export const placedWidgets = lines<DashboardWidget>({
  withoutIds: true,
  max: 60,
  unique: ['widget_id'],
  fields: {
    widget_id: reference('widgetdefinitions', {
      flat: true,
      required: true,
      copy: { widget_name: 'widget_name', widget_description: 'description' },
    }),
    rows: number({ required: true, ...extent }),
    cols: number({ required: true, ...extent }),
    x: number({ required: true, ...offset }),
    y: number({ required: true, ...offset }),
    widget_enabled: flag(true),
    widget_createdAt: text({ max: 40 }),
    widget_updatedAt: text({ max: 40 }),
    widget_username: text({ max: 130 }),
    widget_params: list(),
  },
  rules: [
    (one) => (fitsGrid(one) ? undefined : 'DASHBOARDS.OUTSIDE_GRID'),
    (one) => (hasSoundParameters(one) ? undefined : { text: NOT_VALID, field: 'widget_params' }),
  ],
});

/** One group for each device type of the dashboard: the stored ones in their order, then those that have none yet. */
export function groupsOf({ dashboard_type, widgets }: Partial<Dashboard>): DashboardDeviceWidgets[] {
  const types = dashboard_type ?? [];
  // Groups of a device type that the dashboard no longer has are left out of the result; the
  // record keeps them.
  const kept = (widgets ?? []).filter(({ device_type }) =>
    types.some(({ lookup_id }) => lookup_id === device_type.lookup_id),
  );
  // All groups added here share this one empty list, so give a group a new list rather than
  // pushing into it.
  return withGroupsFor(kept, types, { widgets: [] });
}

/**
 * The rule asks for a widget in the first group only, so the other device types may stay empty. A
 * dashboard without any device type has no group and fails as well.
 */
export const dashboard = core<Dashboard>({
  path: 'dashboards',
  display: 'dashboard_name',
  search: ['dashboard_name', 'description'],
  page: 'DASHBOARD',
  fields: {
    dashboard_name: text({ required: true, max: 80 }),
    dashboard_type: lookup('WIDGET_TYPES', { required: true, many: true }),
    description: text({ required: true, max: 240 }),
    is_enabled: flag(true),
    widgets: lines<DashboardDeviceWidgets>({
      withoutIds: true,
      unique: ['device_type.lookup_id'],
      fields: {
        device_type: lookup('WIDGET_TYPES', { required: true }),
        widgets: placedWidgets,
      },
    }),
  },
  rules: [
    (one) =>
      groupsOf(one)[0]?.widgets?.length
        ? undefined
        : { text: 'COMMON_VALIDATION_MESSAGES.VALID_PLEASE_ADD_A_RECORD_IN_WIDGET_BLOCK', field: 'widgets' },
  ],
  indexed: ['dashboard_name'],
});
