/*
 * Keeps dashboards as a record collection and puts widget layouts in order before they are stored.
 * An ordinary write passes through completeGroups, which completes the device groups, while the
 * arrange action lets arranged merge positions into the stored widgets. Both paths end in stamped,
 * which compares the new groups with the dashboard as it was. The board read leaves the
 * collection's own rules and hands over to namedBoard.
 */
import { list } from '../../../domain/records/fields.ts';
import {
  dashboard,
  fitsGrid,
  groupsOf,
  placedIn,
  positionOf,
  withMoved,
  withRoom,
  type Dashboard,
  type DashboardDeviceWidgets,
  type DashboardWidget,
} from '../../../domain/reports/dashboards/dashboard.ts';
import { fillEmptyFromFirst } from '../../../domain/reports/dashboards/device-groups.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { badRequest, given } from '../../engine/http/refusal.ts';
import { collection, action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';
import type { Work } from '../../engine/work.ts';
import { namedBoard } from './named-board.ts';

const ENABLED: Condition = { path: 'is_enabled', is: true };

/**
 * Two placements count as the same when these texts are equal. Parameters are cut down to name and
 * value, so a change to a display text alone does not renew updatedAt.
 */
const settingsOf = (one: DashboardWidget) =>
  JSON.stringify([
    positionOf(one),
    one.widget_enabled,
    one.widget_params?.map(({ parameter_name, parameter_value }) => [parameter_name, parameter_value]),
  ]);

/** Each entry stands where there is room, and keeps when it was placed and when it was last changed. */
const stamped = (groups: DashboardDeviceWidgets[], before: Dashboard | undefined, { now }: Work) =>
  withRoom(groups, before?.widgets ?? []).map((group) => ({
    ...group,
    widgets: group.widgets.map((one) => {
      const old = placedIn(before?.widgets, group, one.widget_id);
      // Position is part of the compared settings, so a widget that was only moved, even by
      // withRoom, gets a new time too.
      const updatedAt = old && settingsOf(old) === settingsOf(one) ? old.updatedAt : now.toISOString();
      // The two times come after the spread, so whatever times were sent with the entry are
      // overwritten.
      return { ...one, createdAt: old?.createdAt ?? now.toISOString(), updatedAt };
    }),
  }));

/** One group for each device type, none of them empty. */
function completeGroups({ draft, work, before }: BeforeWrite<Dashboard>): void {
  // The draft is laid over the stored dashboard because an update may carry only some fields;
  // groupsOf then still sees the rest.
  draft.widgets = stamped(fillEmptyFromFirst(groupsOf({ ...before, ...draft }), 'widgets'), before, work);
}

/** Takes nothing but positions, so that it undoes nobody's edit and needs no right to edit. */
function arranged(stored: Dashboard, sent: unknown): DashboardDeviceWidgets[] {
  // An empty widgets array passes, since every holds for no elements.
  const isGroup = (one: unknown) => {
    const widgets = valueAt(one, 'widgets');
    return !!valueAt(one, 'device_type') && Array.isArray(widgets) && widgets.every((each) => each && fitsGrid(each));
  };
  if (!Array.isArray(sent) || !sent.every(isGroup)) throw badRequest('Not a layout');
  // The cast rests on the check above, which is the only look taken at what was sent.
  return withMoved(stored.widgets, sent as DashboardDeviceWidgets[]);
}

export default collection(dashboard, {
  sort: 'dashboard_name$1',
  visible: async ({ work }) => ({ any: [await whereCallerCan(work, 'DASHBOARD', 'EDIT', 'ARRANGE'), ENABLED] }),
  beforeWrite: completeGroups,
  actions: {
    arrange: action({
      right: 'ARRANGE',
      takes: { widgets: list() },
      async run({ work, record, values }) {
        const board = given(record);
        const widgets = stamped(arranged(board, values.widgets), board, work);
        return { widgets: (await work.records.update(dashboard, board._id, { widgets })).widgets };
      },
    }),
  },
  reads: {
    board: { openTo: 'external', run: ({ work, query }) => namedBoard(work, query) },
  },
});
