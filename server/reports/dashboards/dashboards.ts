import {
  dashboard,
  fitsGrid,
  positionOf,
  type Dashboard,
  type DashboardDeviceWidgets,
  type DashboardWidget,
} from '../../../domain/reports/dashboards/dashboard.ts';
import { fillEmptyFromFirst, groupFor, withGroupsFor } from '../../../domain/reports/dashboards/device-groups.ts';
import { widgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import { isOfEvent } from '../../../domain/reports/dashboards/widget-markers.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { askedEnterprise } from '../asked-enterprise.ts';
import { boardFigures } from './board-figures.ts';
import { namedBoard } from './named-board.ts';

const ENABLED: Condition = { path: 'is_enabled', is: true };
const MOST_PARAMETERS_LENGTH = 20_000;

const settingsOf = (one: DashboardWidget) =>
  JSON.stringify([
    positionOf(one),
    one.widget_enabled,
    one.widget_params?.map(({ parameter_name, parameter_value }) => [parameter_name, parameter_value]),
  ]);

const placedIn = (groups: DashboardDeviceWidgets[] | undefined, { device_type }: DashboardDeviceWidgets, id: number) =>
  groupFor(groups, device_type.lookup_name)?.widgets.find(({ widget_id }) => widget_id === id);

/** Each entry keeps when it was placed and when it was last changed. */
const stamped = (groups: DashboardDeviceWidgets[], before: Dashboard | undefined, { now }: Work) =>
  groups.map((group) => ({
    ...group,
    widgets: group.widgets.map((one) => {
      const old = placedIn(before?.widgets, group, one.widget_id);
      const updatedAt = old && settingsOf(old) === settingsOf(one) ? old.updatedAt : now.toISOString();
      return { ...one, createdAt: old?.createdAt ?? now.toISOString(), updatedAt };
    }),
  }));

const hasSoundParameters = ({ widget_params = [] }: DashboardWidget) =>
  JSON.stringify(widget_params).length <= MOST_PARAMETERS_LENGTH &&
  widget_params.every((one) =>
    ['parameter_name', 'parameter_type.lookup_name'].every((path) => typeof valueAt(one, path) === 'string'),
  );

/** One group for each device type, none of them empty. */
function completeGroups(draft: Draft<Dashboard>, work: Work, before?: Dashboard): void {
  const { dashboard_type = [], widgets = [] } = { ...before, ...draft };
  const chosen = (widgets ?? []).filter(({ device_type }) =>
    dashboard_type.some(({ lookup_id }) => lookup_id === device_type.lookup_id),
  );
  const groups = withGroupsFor(chosen, dashboard_type, { widgets: [] });
  if (!groups[0]?.widgets?.length) throw badRequest('The first device type has no widget');
  const filled = fillEmptyFromFirst(groups, 'widgets');
  if (!filled.every((group) => group.widgets.every(hasSoundParameters))) throw badRequest('Not a valid parameter');
  draft.widgets = stamped(filled, before, work);
}

/** Takes nothing but positions, so that it undoes nobody's edit and needs no right to edit. */
function arranged(stored: Dashboard, sent: unknown): DashboardDeviceWidgets[] {
  const isGroup = (one: unknown) => {
    const widgets = valueAt(one, 'widgets');
    return !!valueAt(one, 'device_type') && Array.isArray(widgets) && widgets.every((each) => each && fitsGrid(each));
  };
  if (!Array.isArray(sent) || !sent.every(isGroup)) throw badRequest('Not a layout');
  return stored.widgets.map((group) => ({
    ...group,
    widgets: group.widgets.map((one) => ({ ...one, ...positionOf(placedIn(sent, group, one.widget_id) ?? one) })),
  }));
}

/** What a live event shows: the enterprise's newest dashboard with a live widget for fans. */
async function eventDashboard(work: Work, enterpriseId: number) {
  if (!(await work.server.rights.can(work.caller, 'WEB_DASHBOARD', 'WEB_DASHBOARD', enterpriseId))) throw notAllowed();
  const own: Condition = { all: [{ path: 'enterprise.enterprise_id', is: enterpriseId }, ENABLED] };
  const live = (await work.records.find(widgetDefinition, own))
    .filter(({ widget_html }) => widget_html.some((one) => isOfEvent(one.widget_html)))
    .map(({ _id }) => _id);
  const holding: Condition = { all: [own, { path: 'widgets.widgets.widget_id', is: live }] };
  const found = await work.records.find(dashboard, holding, { sort: '_id$-1', limit: 1 });
  return found.map(({ _id, enterprise, dashboard_name, dashboard_type, widgets }) => ({
    _id,
    enterprise,
    dashboard_name,
    dashboard_type,
    widgets,
  }));
}

export default collection(dashboard, {
  sort: 'dashboard_name$1',
  async visible({ server, caller }) {
    const may = (right: 'EDIT' | 'ARRANGE') => server.rights.can(caller, 'DASHBOARD', right);
    return (await may('EDIT')) || (await may('ARRANGE')) ? undefined : ENABLED;
  },
  beforeWrite: completeGroups,
  actions: {
    arrange: {
      right: 'ARRANGE',
      async run(work, { record, body }) {
        if (!record) throw badRequest('No dashboard');
        const widgets = stamped(arranged(record, body['widgets']), record, work);
        return { widgets: (await work.records.update(dashboard, record._id, { widgets })).widgets };
      },
    },
  },
  reads: {
    board: { openTo: 'external', run: (work, { query }) => namedBoard(work, query) },
    event: { openTo: 'external', run: (work, { query }) => eventDashboard(work, askedEnterprise(work, query)) },
    figures: {
      openTo: 'external',
      run: (work, { query }) => boardFigures(work, askedEnterprise(work, query), query['event_id']),
    },
  },
});
