import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const routes: Routes = [
  {
    path: 'facilitiesui/facilitiesui/:name',
    canActivate: [needsRight('FACILITIESUI', 'VIEW')],
    loadComponent: () => import('./facilities-ui-list.component.ts').then((file) => file.FacilitiesUiListComponent),
  },
  {
    path: 'tripplanner/list',
    canActivate: [needsRight('TRIP_PLANNER', 'VIEW')],
    loadComponent: () => import('./trip-planner-picker.component.ts').then((file) => file.TripPlannerPickerComponent),
  },
  {
    path: 'mytrip/list',
    canActivate: [needsRight('MY_TRIP', 'VIEW')],
    loadComponent: () => import('./my-trip.component.ts').then((file) => file.MyTripComponent),
  },
];
export default routes;
