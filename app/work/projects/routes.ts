/*
 * Turns the kinds of projects, tasks, tickets and infrastructure elements into one flat route
 * array. Lists mounted below an owner add single pages: those with a create address below the
 * owner get a create route too, and the others send creation to the kind's own page with the owner
 * in the query.
 */
import { pathOf } from '../../framework/kinds/paths.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { infraElements } from './infra-elements.ts';
import { itemLists, itemsBelowOwners, workTasks, workTickets } from './work-items.ts';
import { projectsOfClient, projectsOfResource, workProjects } from './work-projects.ts';

export default [
  ...recordRoutes(workProjects),
  pageRoute(projectsOfClient, 'list'),
  pageRoute(projectsOfClient, 'create'),
  pageRoute(projectsOfResource, 'list'),
  pageRoute(workProjects, 'view', pathOf(projectsOfResource, 'view')),
  ...[workTasks, workTickets].flatMap((items) => [
    ...recordRoutes(items),
    pageRoute(items, 'view', `${items.base}/:id/view`),
  ]),
  ...itemsBelowOwners.flatMap((items) => [pageRoute(items, 'list'), pageRoute(items, 'create')]),
  ...itemLists.map((items) => pageRoute(items, 'list')),
  ...recordRoutes(infraElements),
];
