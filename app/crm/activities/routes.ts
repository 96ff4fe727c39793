/*
 * Lists the routes for activities: the general pages, the calendar, and the pages below a single
 * record. For the latter, the page kind comes from the route's data or its address, and decides
 * both which kind is mounted and which subject is loaded before the page opens. Each entry of
 * CONSOLIDATED adds two addresses, one for reading and one for creating.
 */
import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, Route } from '@angular/router';
import { activitiesPath } from '../../../domain/crm/activities/activity-hosts.ts';
import { activity, type ActivitySubject } from '../../../domain/crm/activities/activity.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { PageMode } from '../../framework/kinds/kind.ts';
import { parentLoader } from '../../framework/kinds/load-parent.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { activities, calendarOf } from './activities.ts';
import { activitiesOf, CONSOLIDATED, memoCreatePath } from './record-activities.ts';

/**
 * Data wins over the address. The upper case matters because CONSOLIDATED has upper-case keys:
 * events in the address becomes EVENTS.
 */
const pageOf = ({ data, params }: ActivatedRouteSnapshot) =>
  String(data['object_type'] ?? params['page']).toUpperCase();

/**
 * Asks for the subject by page kind and id, so the address has to name its parameter parentId.
 */
const loadSubject = parentLoader((route) =>
  inject(Collections)
    .of(activity)
    .special<ActivitySubject>(
      'subject',
      [
        ['object_type', pageOf(route)],
        ['object_id', route.params['parentId'] as string],
      ],
      true,
    ),
);

/** A page about the activities of one record. Its page kind is given, or stands in the address. */
function ofRecord(mode: PageMode, path: string, object_type?: string, kindOf = activitiesOf): Route {
  const route = pageRoute(activities, mode, path);
  // The route's data is extended, while resolve is replaced as a whole. An undefined object_type
  // makes pageOf fall back to the address.
  return {
    ...route,
    data: { ...route.data, object_type },
    resolve: { kind: (snapshot: ActivatedRouteSnapshot) => kindOf(pageOf(snapshot)), parent: loadSubject },
  };
}

const consolidatedView = (path: string, page: string): Route => {
  const route = ofRecord('list', path, page);
  // Starts as a list route and swaps the component, which is fetched only when the page is opened.
  return {
    ...route,
    data: { ...route.data, keep: false },
    loadComponent: () =>
      import('./memos-consolidated-view.component.ts').then((file) => file.MemosConsolidatedViewComponent),
  };
};

/**
 * The placeholder names are those that pageOf and loadSubject read from the parameters.
 */
const OF_RECORD = activitiesPath(':page', ':parentId');

/**
 * Angular takes the first route that matches, so order counts where two patterns fit one address.
 * The CONSOLIDATED addresses contain no :page, which is why their page kind is passed along;
 * EVENTS, for one, also gets /events/:parentId/event-memo-create.
 */
export default [
  ...recordRoutes(activities),
  pageRoute(calendarOf(activities), 'list', `${activities.base}/calendar`),
  ofRecord('list', OF_RECORD),
  ofRecord('list', `${OF_RECORD}/calendar`, undefined, (page) => calendarOf(activitiesOf(page))),
  ofRecord('create', `${OF_RECORD}/create`),
  ofRecord('view', `${OF_RECORD}/:id/view`),
  ...Object.entries(CONSOLIDATED).flatMap(([page, { word, path }]) => [
    consolidatedView(path, page),
    ofRecord('create', memoCreatePath(word), page),
  ]),
];
