import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { eventParticipants } from './event-participants.ts';
import { freeEntries, freeEntryRoutes } from './free-entries.ts';
import { PARTICIPANT_PLACES, participantPaths } from './participant-paths.ts';

export default [
  {
    path: 'sports/sporttournamenteventview/view/:id',
    canActivate: [needsRight('TOURNAMENT_EVENTS', 'VIEW')],
    loadComponent: () => import('./match-view.component.ts').then((file) => file.SportTournamentEventViewComponent),
  },
  ...PARTICIPANT_PLACES.flatMap((place) => [
    ...recordRoutes(mount(eventParticipants, { base: place[0], paths: participantPaths(place) })),
    ...freeEntryRoutes(`${place[0]}/:eventId`),
  ]),
  ...freeEntryRoutes(freeEntries.base),
] satisfies Routes;
