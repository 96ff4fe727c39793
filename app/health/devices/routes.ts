import type { Routes } from '@angular/router';

export default [{ path: 'devicesettings/list', redirectTo: 'home' }] satisfies Routes;
