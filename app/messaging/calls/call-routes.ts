import type { Routes } from '@angular/router';
import { CallComponent } from './call.component.ts';

/** A call takes the whole screen, so these stand outside the layout. */
export default [
  { path: 'call', pathMatch: 'full', component: CallComponent },
  { path: 'call/:name', component: CallComponent },
] satisfies Routes;
