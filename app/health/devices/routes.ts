import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

export default [
  {
    path: 'devicesettings/list',
    canActivate: [needsRight('DEVICE_SETTINGS', 'VIEW')],
    loadComponent: () => import('./devices.component.ts').then((file) => file.DevicesComponent),
  },
] satisfies Routes;
