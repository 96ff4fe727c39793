import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

export default [
  {
    path: 'facilities/facilities/:id/sports',
    canActivate: [needsRight('FACILITY_SPORTS', 'VIEW')],
    loadComponent: () => import('./facility-sports-view.component.ts').then((file) => file.FacilitySportsViewComponent),
  },
] satisfies Routes;
