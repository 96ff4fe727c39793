import type { Routes } from '@angular/router';
import { needsRight } from '../framework/kinds/may-open.ts';
import { MapComponent } from './map.component.ts';

const canActivate = [needsRight('MAPS', 'VIEW')];

const routes: Routes = [
  { path: 'maps/maps/list', canActivate, component: MapComponent },
  { path: 'maps/maps/list/facilities', canActivate, component: MapComponent, data: { locatesOne: true } },
  { path: 'map', pathMatch: 'full', redirectTo: 'maps/maps/list' },
];
export default routes;
