/*
 * Lists the routes for the pages of sports, their managers, teams and team members, built from the
 * kinds. The sport's view and the list of team members bring a component of their own, set after
 * the spread so that it wins over the one from the page route.
 */
import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { sportsManagerRoutes } from './sports-managers.ts';
import { managedSports, sports } from './sports.ts';
import { teamMembers } from './team-members.ts';
import { teams } from './teams.ts';

const loadComponent = () => import('./team-members-list.component.ts').then((file) => file.TeamMembersListComponent);

export default [
  ...(['list', 'create', 'edit'] as const).map((mode) => pageRoute(sports, mode)),
  {
    ...pageRoute(sports, 'view'),
    loadComponent: () => import('../athletes/sport-view.component.ts').then((file) => file.SportViewComponent),
  },
  pageRoute(managedSports, 'list'),
  ...sportsManagerRoutes,
  ...recordRoutes(teams),
  pageRoute(teams, 'view', '/selvano/teams/:id/view'),
  ...recordRoutes(teamMembers).map((route) => (route.data!['mode'] === 'list' ? { ...route, loadComponent } : route)),
] satisfies Routes;
