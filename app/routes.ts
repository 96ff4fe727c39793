import type { Routes } from '@angular/router';
import { area } from './core/navigation/area-route.ts';

/** One line for each area; its pages are in the area's own routes. */
export const routes: Routes = [
  area(['', 'callback', 'demoenterprises', 'driverules', 'industries', 'login', 'reset-storage'], () => import('./shell/routes.ts')),
  area(['configoptions/financesettings'], () => import('./finance/routes.ts')),
  { path: '**', redirectTo: '' },
];
