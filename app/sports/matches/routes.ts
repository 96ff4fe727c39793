/*
 * Lists the routes for viewing a match and for its participants. Two further addresses lead to the
 * same participants list. The free-entry pages are mounted twice, because `freeEntryUrl` is called
 * both with its default base and with one beside the list.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { eventParticipants } from './event-participants.ts';
import { freeEntries, freeEntryRoutes } from './free-entries.ts';

export default [
  {
    path: 'sports/sporttournamenteventview/view/:id',
    canActivate: [needsRight('TOURNAMENT_EVENTS', 'VIEW')],
    data: { kind: { page: 'TOURNAMENT_EVENTS' } },
    // The import runs when the route is first opened, so the component is not loaded along with
    // this table.
    loadComponent: () => import('./match-view.component.ts').then((file) => file.SportTournamentEventViewComponent),
  },
  ...recordRoutes(eventParticipants),
  ...[
    '/tournamentevents/tournamentevents/:parentId/tournamenteventparticipants/selvanotournamenteventparticipants-list',
    '/selvano/tournamentevents/:parentId/ioteventparticipants/ioteventsioteventparticipants-list',
  ].map((path) => pageRoute(eventParticipants, 'list', path)),
  ...freeEntryRoutes(`${eventParticipants.base}/:eventId`),
  ...freeEntryRoutes(freeEntries.base),
] satisfies Routes;
