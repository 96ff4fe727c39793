import { inject } from '@angular/core';
import { dashboard, NO_WIDGET, type Dashboard } from '../../../domain/reports/dashboards/dashboard.ts';
import { withGroupsFor } from '../../../domain/reports/dashboards/device-groups.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormDeclaration } from '../../framework/forms/form-declaration.ts';
import { kind } from '../../framework/kinds/kind.ts';

const BASE = '/dashboard/dashboard';

/** A new dashboard starts over with each choice of device types; a stored one keeps the groups that are still chosen. */
function regrouped({ values, mode }: FormContext<Dashboard>) {
  const types = values.dashboard_type ?? [];
  const kept = (mode === 'create' ? [] : (values.widgets ?? [])).filter(({ device_type }) =>
    types.some(({ lookup_id }) => lookup_id === device_type.lookup_id),
  );
  return { widgets: withGroupsFor(kept, types, { widgets: [] }) };
}

const form: FormDeclaration<Dashboard> = {
  rules: [({ values }) => (values.widgets?.[0]?.widgets.length ? undefined : NO_WIDGET)],
  exit: 'list',
};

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
      control: () => import('./editor/placed-widgets.component.ts').then((file) => file.PlacedWidgetsComponent),
      readsItself: true,
      wide: true,
    },
  },
  actions: {
    ARRANGE: { right: 'ARRANGE', go: ({ _id }) => `${BASE}/${_id}/arrange`, view: true },
    EDIT: {},
    PREVIEW: { right: 'PREVIEW', go: ({ _id }) => `${BASE}/${_id}/preview`, view: true },
    VIEW: {},
  },
  list: {
    columns: 'getDashboardWidgetsConfiguration',
    cells: {
      deviceTypes: ({ dashboard_type }) =>
        dashboard_type.map(({ lookup_id }) => inject(LookupNames).lookupLanguageTranslations(lookup_id)).join(', '),
    },
    lines: ['dashboard_name', 'description'],
  },
  create: form,
  edit: { ...form, title: ({ dashboard_name }) => dashboard_name },
  view: {},
});
