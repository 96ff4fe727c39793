import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { CouponsMobileListComponent } from './coupons-mobile-list.component.ts';
import { CouponsMobileViewComponent } from './coupons-mobile-view.component.ts';
import { coupons } from './coupons.ts';

const routes: Routes = [
  ...recordRoutes(coupons),
  // Loaded together, so that a listed coupon opens without a connection.
  {
    path: 'couponsui/couponsui/list',
    canActivate: [needsRight('SAVINGS', 'VIEW')],
    component: CouponsMobileListComponent,
  },
  {
    path: 'couponsui/couponsui/:id/view',
    canActivate: [needsRight('SAVINGS', 'VIEW')],
    component: CouponsMobileViewComponent,
  },
];
export default routes;
