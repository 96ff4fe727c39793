import type { Routes } from '@angular/router';
import { PROJECTS_BASE } from '../../../domain/commerce/donations/donate-project.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { donateProjects, myProjects, projectOnPhone } from './donate-projects.ts';

const routes: Routes = [
  ...recordRoutes(donateProjects),
  pageRoute(donateProjects, 'create', `${PROJECTS_BASE}/create`),
  pageRoute(donateProjects, 'status', `${PROJECTS_BASE}/:id/active`),
  pageRoute(donateProjects, 'status', `${PROJECTS_BASE}/:id/inactive`),
  pageRoute(myProjects, 'list', `${PROJECTS_BASE}/mylist`),
  pageRoute(projectOnPhone, 'view', `${PROJECTS_BASE}/:id/mobileview`),
  {
    path: `${PROJECTS_BASE.slice(1)}/:id/pay`,
    canActivate: [needsRight('DONATE_PROJECTS', 'DONATE')],
    loadComponent: () => import('./donate-pay.component.ts').then((file) => file.DonatePayComponent),
  },
];
export default routes;
