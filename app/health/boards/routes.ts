import type { CanActivateFn, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const loadComponent = () => import('./iot-dashboard.component.ts').then((file) => file.IotDashboardComponent);

const mayOpenBoard: CanActivateFn = (route, state) =>
  needsRight(route.params['name'] === 'vantro' ? 'VANTRO' : 'LUMORA', 'VIEW')(route, state);

export default [
  { path: 'liveboards/:name', canActivate: [mayOpenBoard], loadComponent },
  {
    path: 'selvano/tournamentevents/:parentId/:name/ioteventslumora-list',
    canActivate: [mayOpenBoard],
    loadComponent,
  },
  {
    path: 'selvano/tournamentevents/:parentId/webdashboard/ioteventswebdashboard-list',
    canActivate: [needsRight('WEB_DASHBOARD', 'WEB_DASHBOARD')],
    loadComponent: () => import('./live-event-dashboard.component.ts').then((file) => file.LiveEventDashboardComponent),
  },
] satisfies Routes;
