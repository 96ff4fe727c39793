import type { Routes } from '@angular/router';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { coupons } from './coupons.ts';

const routes: Routes = [
  ...recordRoutes(coupons),
  {
    path: 'couponsui/couponsui/list',
    loadComponent: () => import('./coupons-mobile-list.component.ts').then((file) => file.CouponsMobileListComponent),
  },
  {
    path: 'couponsui/couponsui/:id/view',
    loadComponent: () => import('./coupons-mobile-view.component.ts').then((file) => file.CouponsMobileViewComponent),
  },
];
export default routes;
