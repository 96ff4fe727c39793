import type { Routes } from '@angular/router';

export default [{ path: 'fitness/dashboard', redirectTo: 'home' }] satisfies Routes;
