import type { Routes } from '@angular/router';

/** What people change about their own account. */
const routes: Routes = [
  {
    path: 'changealias',
    loadComponent: () => import('./change-alias.component.ts').then((file) => file.ChangeAliasComponent),
  },
  {
    path: 'changepassword',
    loadComponent: () => import('./change-password.component.ts').then((file) => file.ChangePasswordComponent),
  },
];
export default routes;
