import type { Routes } from '@angular/router';

const routes: Routes = [
  {
    path: 'facilitiesui/facilitiesui/:name',
    loadComponent: () => import('./facilities-ui-list.component.ts').then((file) => file.FacilitiesUiListComponent),
  },
  {
    path: 'tripplanner/list',
    loadComponent: () => import('./trip-planner-picker.component.ts').then((file) => file.TripPlannerPickerComponent),
  },
  { path: 'mytrip/list', loadComponent: () => import('./my-trip.component.ts').then((file) => file.MyTripComponent) },
];
export default routes;
