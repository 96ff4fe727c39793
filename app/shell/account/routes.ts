import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

/** What people change about their own account. */
const routes: Routes = [
  {
    path: 'changealias',
    canActivate: [needsRight('CHANGE_ALIAS', 'VIEW')],
    loadComponent: () => import('./change-alias.component.ts').then((file) => file.ChangeAliasComponent),
  },
  {
    path: 'changepassword',
    canActivate: [needsRight('CHANGE_PASSWORD', 'VIEW')],
    loadComponent: () => import('./change-password.component.ts').then((file) => file.ChangePasswordComponent),
  },
];
export default routes;
