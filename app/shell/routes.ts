import type { Routes } from '@angular/router';

const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'login' },
  { path: 'login', loadComponent: () => import('./sign-in/login.component.ts').then((file) => file.LoginComponent) },
  {
    path: 'reset-storage',
    loadComponent: () => import('./sign-in/reset-storage.component.ts').then((file) => file.ResetStorageComponent),
  },
];
export default routes;
