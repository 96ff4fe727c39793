import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../framework/kinds/record-routes.ts';
import { branches, branchesOfEnterprise } from './sites/branches.ts';
import { facilities } from './sites/facilities.ts';
import { facilityTypes, facilityTypesOfEnterprise } from './sites/facility-types.ts';

// New branches and types are always made below an enterprise, which their address names.
const routes: Routes = [
  {
    path: 'facilities/facilities/locate',
    loadComponent: () =>
      import('./sites/facilities-locate.component.ts').then((file) => file.FacilitiesLocateComponent),
  },
  ...recordRoutes(facilities),
  pageRoute(facilities, 'create', `${facilities.base}/:id/child`),

  pageRoute(facilityTypesOfEnterprise, 'list'),
  pageRoute(facilityTypesOfEnterprise, 'create'),
  ...(['list', 'edit', 'view'] as const).map((mode) => pageRoute(facilityTypes, mode)),
  pageRoute(facilityTypes, 'view', `${facilityTypes.base}/:id/facilitytype-view`),

  ...(['list', 'create', 'view'] as const).map((mode) => pageRoute(branchesOfEnterprise, mode)),
  ...(['list', 'edit', 'view', 'status'] as const).map((mode) => pageRoute(branches, mode)),
];
export default routes;
