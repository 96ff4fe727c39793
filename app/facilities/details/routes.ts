import type { Routes } from '@angular/router';

const routes: Routes = [
  {
    path: 'facilitiesui/facilitiesui/:name/view',
    loadComponent: () => import('./asset-details.component.ts').then((file) => file.AssetDetailsComponent),
  },
];
export default routes;
