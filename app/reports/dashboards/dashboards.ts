/*
 * Describes how dashboards are listed, edited, previewed and arranged, as one `kind` over the
 * domain's `dashboard`. Choosing device types runs `regrouped`, which rebuilds the groups of
 * `widgets` to match, so these two fields change together.
 */
import { inject } from '@angular/core';
import { dashboard, groupsOf, type Dashboard } from '../../../domain/reports/dashboards/dashboard.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { kind } from '../../framework/kinds/kind.ts';

/**
 * Also the stem of the preview and arrange addresses, so these pages must be routed beneath it.
 */
const BASE = '/dashboard/dashboard';

/** A new dashboard starts over with each choice of device types; a stored one keeps the groups that are still chosen. */
const regrouped = ({ values: { dashboard_type, widgets }, mode }: FormContext<Dashboard>) => ({
  widgets: groupsOf({
    dashboard_type: dashboard_type ?? undefined,
    widgets: mode === 'create' ? undefined : (widgets ?? undefined),
  }),
});

/**
 * Shared by two actions: `PREVIEW`, which the view offers as well, and `OPEN`, which answers a
 * tap. Both need the same right and lead to the same page.
 */
const preview: RecordAction<Dashboard> = { right: 'PREVIEW', go: ({ _id }) => `${BASE}/${_id}/preview` };

export const dashboards = kind(dashboard, {
  title: 'COMMON_PAGE_TITLES.DASHBOARDS',
  recordTitle: 'COMMON_PAGE_TITLES.DASHBOARD',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    dashboard_name: { label: 'WIDGETS.DASHBOARD_NAME' },
    dashboard_type: { label: 'COMMON_FIELDS.DEVICE_TYPE', changed: regrouped },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    widgets: {
      label: 'DASHBOARDS.WIDGETS',
      // Imported on demand, so the widget editor is not loaded together with the list.
      control: () => import('./editor/placed-widgets.component.ts').then((file) => file.PlacedWidgetsComponent),
      readsItself: true,
      wide: true,
    },
  },
  actions: {
    ARRANGE: { right: 'ARRANGE', go: ({ _id }) => `${BASE}/${_id}/arrange`, view: true },
    EDIT: {},
    PREVIEW: { ...preview, view: true },
    VIEW: {},
    OPEN: { ...preview, only: 'tap' },
  },
  list: {
    columns: 'getDashboardWidgetsConfiguration',
    cells: {
      // Turns the type references into one line of translated names, joined by commas; a dashboard
      // without types gives an empty cell.
      deviceTypes: ({ dashboard_type }) =>
        dashboard_type.map(({ lookup_id }) => inject(LookupNames).lookupLanguageTranslations(lookup_id)).join(', '),
    },
    lines: ['dashboard_name', 'description'],
  },
  create: { exit: 'list' },
  edit: { exit: 'list', title: ({ dashboard_name }) => dashboard_name },
  view: {},
});
