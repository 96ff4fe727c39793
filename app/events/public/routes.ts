/*
 * Declares the list of public events and the view of one by its id, both loaded on demand and
 * guarded by the same right; only the list is marked to be kept.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const canActivate = [needsRight('PUBLIC_EVENTS', 'VIEW')];

export default [
  {
    path: 'events/publicevents/list',
    canActivate,
    data: { keep: true },
    loadComponent: () => import('./public-events-list.component.ts').then((file) => file.PublicEventsListComponent),
  },
  {
    path: 'events/publicevents/:id/view',
    canActivate,
    loadComponent: () => import('./public-event-detail.component.ts').then((file) => file.PublicEventDetailComponent),
  },
] satisfies Routes;
