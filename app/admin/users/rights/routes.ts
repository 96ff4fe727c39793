/*
 * Joins the routes of every rights kind, whose `resolve` is replaced by a single `names` loader,
 * with the user type routes unaltered.
 */
import { inject } from '@angular/core';
import { recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { RequestNames } from '../request-names.ts';
import { rightsKinds } from './rights-pages.ts';
import { userTypes } from './user-types.ts';

export default [
  ...rightsKinds
    .flatMap(recordRoutes)
    .map((route) => ({ ...route, resolve: { names: () => inject(RequestNames).load() } })),
  ...recordRoutes(userTypes),
];
