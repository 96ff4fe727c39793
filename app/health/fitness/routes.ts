import type { Routes } from '@angular/router';

export default [
  {
    path: 'fitness/dashboard',
    loadComponent: () => import('./fitness-dashboard.component.ts').then((file) => file.FitnessDashboardComponent),
  },
] satisfies Routes;
