/*
 * Turns a dashboard name and a device into the board to show. It picks one dashboard, takes the
 * placements of the fitting device group, and joins each to its widget definition for the html and
 * theme. The answer is a list with one board, or an empty list when no dashboard has that name.
 */
import type { Board } from '../../../domain/reports/dashboards/board.ts';
import { dashboard } from '../../../domain/reports/dashboards/dashboard.ts';
import { deviceKey, type DeviceGroup } from '../../../domain/reports/dashboards/device-groups.ts';
import { widgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Query } from '../../engine/records/list-request.ts';
import type { Work } from '../../engine/work.ts';
import { askedEnterprise } from '../asked-enterprise.ts';

/**
 * Serves both the dashboard's groups and a definition's html. It needs at least one group, for the
 * first is the fallback when the device is unknown or not given.
 */
const forDevice = <G extends DeviceGroup>(groups: readonly G[], device: string | undefined): G =>
  groups.find(({ device_type }) => deviceKey(device_type.lookup_name) === device) ?? groups[0]!;

const PLATFORM = 0;

/** The enterprise's newest enabled dashboard of that name, whatever its case, or else the platform's. */
export async function namedBoard(work: Work, query: Query): Promise<Board[]> {
  const [{ name = '', device }, enterpriseId] = [query, askedEnterprise(work, query)];
  // Applied to dashboards and definitions alike, so a switched-off definition drops out of the
  // board as well.
  const usable: Condition = {
    all: [
      { path: 'enterprise.enterprise_id', is: [enterpriseId, PLATFORM] },
      { path: 'is_enabled', is: true },
    ],
  };
  // The contains condition also finds longer names, such as "Match day finals" for "Match day";
  // the filter then keeps equal names only.
  const named = (
    await work.records.find(
      dashboard,
      { all: [usable, { path: 'dashboard_name', contains: name }] },
      { sort: '_id$-1' },
    )
  ).filter(({ dashboard_name }) => dashboard_name.toLowerCase() === name.toLowerCase());
  // If the enterprise has none of its own, what is left belongs to the platform, newest first.
  const found = named.find(({ enterprise }) => enterprise.enterprise_id === enterpriseId) ?? named[0];
  if (!found) return [];
  const placed = forDevice(found.widgets, device).widgets.filter(({ widget_enabled }) => widget_enabled);
  const definitions = await work.records.find(widgetDefinition, {
    all: [usable, { path: '_id', is: placed.map(({ widget_id }) => widget_id) }],
  });
  // A placement whose definition was not found is left out instead of failing the whole board.
  const widgets = placed.flatMap((widget) => {
    const definition = definitions.find(({ _id }) => _id === widget.widget_id);
    if (!definition) return [];
    const { widget_html } = forDevice(definition.widget_html, device);
    return [{ ...widget, widget_html, widget_theme: definition.widget_theme.lookup_name }];
  });
  return [{ _id: found._id, enterprise: found.enterprise, dashboard_name: found.dashboard_name, widgets }];
}
