import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const routes: Routes = [
  {
    path: 'facilitiesui/facilitiesui/:name/view',
    canActivate: [needsRight('FACILITIESUI', 'VIEW')],
    loadComponent: () => import('./asset-details.component.ts').then((file) => file.AssetDetailsComponent),
  },
];
export default routes;
