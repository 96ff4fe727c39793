/*
 * Puts together the routes for managing people. The router takes the first route that matches, so
 * the order matters: the user view comes before the redirect to the profile, and its `canMatch`
 * lets people without the right fall through to that redirect.
 */
import { inject } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import { RightsService } from '../../core/rights/rights-service.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { RequestNames } from './request-names.ts';
import { USERS_LIST } from './user-actions.ts';
import { userProfiles } from './user-profiles.ts';
import { newUser, users } from './users.ts';

/**
 * Keeps the resolvers that the route already has and adds one that fills `RequestNames` before the
 * page opens. Its result isn't the point: the service keeps the names itself, so pages can read
 * them without waiting.
 */
const withNames = (route: Route): Route => ({
  ...route,
  resolve: { ...route.resolve, names: () => inject(RequestNames).load() },
});

export default [
  ...['users', 'users/users'].map((path) => ({ path, pathMatch: 'full' as const, redirectTo: USERS_LIST })),
  ...[
    pageRoute(users, 'list'),
    pageRoute(users, 'list', `${USERS_LIST}/:groupId`),
    pageRoute(users, 'list', '/users/users/type/:usertype'),
    pageRoute(newUser, 'create'),
    pageRoute(users, 'edit'),
    pageRoute(users, 'edit', '/users/users/:id/user-edit-subscribe-enterprises/:enterpriseId'),
    { ...pageRoute(users, 'view'), canMatch: [() => inject(RightsService).can('USERS', 'VIEW')] },
    pageRoute(users, 'list', '/stars/users/list'),
    pageRoute(users, 'edit', '/stars/users/:id/edit'),
    pageRoute(users, 'view', '/stars/users/:id/view'),
  ].map(withNames),
  // Names link here from all over the app: who doesn't administer people gets the person's profile.
  { path: 'users/users/:id/view', redirectTo: '/myprofile/:id/view' },
  { path: 'omberlay/omberlay/fan-view/:id', redirectTo: '/fans/fans/fan-view/:id' },
  ...recordRoutes(userProfiles),
] satisfies Routes;
