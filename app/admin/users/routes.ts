/*
 * Builds the routes of the user type registrations and adds a `names` loader beside the resolvers
 * each route already has.
 */
import { inject } from '@angular/core';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { RequestNames } from './request-names.ts';
import { userTypeRegistrations } from './user-type-registrations.ts';

export default recordRoutes(userTypeRegistrations).map((route) => ({
  ...route,
  resolve: { ...route.resolve, names: () => inject(RequestNames).load() },
}));
