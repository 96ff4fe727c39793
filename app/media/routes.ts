import type { Routes } from '@angular/router';

const routes: Routes = [
  {
    path: 'contentpages/:id/contentpages-view',
    data: { title: 'contentpages' },
    loadComponent: () => import('./content-page-view.component.ts').then((file) => file.ContentPageViewComponent),
  },
];
export default routes;
