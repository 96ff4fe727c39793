import type { Routes } from '@angular/router';

export default [
  {
    path: 'devicesettings/list',
    loadComponent: () => import('./devices.component.ts').then((file) => file.DevicesComponent),
  },
] satisfies Routes;
