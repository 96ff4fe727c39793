import type { Routes } from '@angular/router';
import { MapComponent } from './map.component.ts';

const routes: Routes = [
  { path: 'maps/maps/list', component: MapComponent },
  { path: 'maps/maps/list/facilities', component: MapComponent, data: { locatesOne: true } },
  { path: 'map', pathMatch: 'full', redirectTo: 'maps/maps/list' },
];
export default routes;
