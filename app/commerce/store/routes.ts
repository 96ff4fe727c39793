/*
 * Lists the routes of the store: its settings page, three that open the store component, and the
 * vendor dashboard. The three differ only in the variant they pass as data; 'store/:key' passes
 * none and so follows the enterprise's choice.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { settingsRoute } from '../../framework/settings/settings.ts';
import { estoreSettings } from './estore-settings.ts';

/**
 * Shared by the three store routes, and a function so that the component's code is fetched only
 * when one of them is opened.
 */
const loadComponent = () => import('./estore.component.ts').then((file) => file.EstoreComponent);

const routes: Routes = [
  settingsRoute(estoreSettings),
  { path: 'store/:key', canActivate: [needsRight('ESTORE', 'VIEW')], loadComponent },
  {
    path: 'estore/:key',
    canActivate: [needsRight('ESTORE', 'VIEW')],
    data: { variant: 'vorlan_estore' },
    loadComponent,
  },
  {
    path: 'enterpriseestore/:key',
    canActivate: [needsRight('ESTORE', 'VIEW')],
    data: { variant: 'enterprise_estore' },
    loadComponent,
  },
  {
    path: 'vendordashboard',
    canActivate: [needsRight('VENDOR_DASHBOARD', 'VIEW')],
    loadComponent: () => import('./vendordashboard.component.ts').then((file) => file.VendordashboardComponent),
  },
];
export default routes;
