import type { Routes } from '@angular/router';

export default [
  {
    path: 'facilities/facilities/:id/sports',
    loadComponent: () => import('./facility-sports-view.component.ts').then((file) => file.FacilitySportsViewComponent),
  },
] satisfies Routes;
