/*
 * Guards the fitness dashboard's path with a VIEW right and loads its component only when the
 * route is opened.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

export default [
  {
    path: 'fitness/dashboard',
    canActivate: [needsRight('FITNESS_DASHBOARD', 'VIEW')],
    loadComponent: () => import('./fitness-dashboard.component.ts').then((file) => file.FitnessDashboardComponent),
  },
] satisfies Routes;
