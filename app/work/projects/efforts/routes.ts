import type { Route } from '@angular/router';
import type { EffortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import type { Kind, PageMode, PageName } from '../../../framework/kinds/kind.ts';
import { pathOf } from '../../../framework/kinds/paths.ts';
import { pageRoute, recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { effortSettings } from './effort-log-settings.ts';
import { effortLogs, logsOfClient, logsOfEmployee, logsOfProject } from './effort-logs.ts';

function route(kind: Kind<EffortLog>, mode: PageMode, page: PageName, data = {}): Route {
  const plain = pageRoute(kind, mode, pathOf(kind, page));
  return { ...plain, data: { ...plain.data, ...data } };
}

const dayRoute = (kind: Kind<EffortLog>, page: PageName): Route => ({
  ...route(kind, page === 'create' ? 'create' : 'edit', page, { isProjectView: page === 'projectEdit' }),
  loadComponent: () => import('./effort-day.component.ts').then((file) => file.EffortDayComponent),
});

export default [
  ...[effortLogs, logsOfEmployee, logsOfProject].map((kind) => dayRoute(kind, 'create')),
  dayRoute(effortLogs, 'edit'),
  dayRoute(effortLogs, 'projectEdit'),
  dayRoute(logsOfProject, 'projectEdit'),
  route(effortLogs, 'edit', 'respond', { variant: 'respond' }),
  route(logsOfProject, 'edit', 'projectRespond', { variant: 'respond' }),
  route(effortLogs, 'view', 'projectView', { isProjectView: true }),
  ...[effortLogs, logsOfEmployee, logsOfProject, logsOfClient].flatMap((kind) => [
    pageRoute(kind, 'list'),
    pageRoute(kind, 'view'),
  ]),
  ...recordRoutes(effortSettings),
];
