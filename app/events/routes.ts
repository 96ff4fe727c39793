/*
 * Gathers the routes of all event pages: redirects for short or older-style addresses, the shared
 * record routes, the live and public routes, and the pages of a single event.
 */
import type { Route, Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../framework/kinds/record-routes.ts';
import { events } from './events.ts';
import liveRoutes from './live/routes.ts';
import publicRoutes from './public/routes.ts';

/**
 * Copies the shared view route and adds the phone flag to its data without losing what the data
 * already holds.
 */
const eventPage = (path: string, isPhonePage = false): Route => {
  const route = pageRoute(events, 'view', `/events/events/:id/${path}`);
  return {
    ...route,
    data: { ...route.data, isPhonePage },
    loadComponent: () => import('./view/event-view.component.ts').then((file) => file.EventViewComponent),
  };
};

export default [
  { path: 'events', pathMatch: 'full', redirectTo: 'events/events/list' },
  { path: 'events/events', pathMatch: 'full', redirectTo: 'events/events/list' },
  // The list opens on the person's own events.
  { path: 'events/events/mylist', redirectTo: 'events/events/list' },
  // The short address that the feed's highlights open.
  { path: 'events/:id/mobileview', redirectTo: 'events/events/:id/mobileview' },
  ...recordRoutes(events),
  ...liveRoutes,
  ...publicRoutes,
  eventPage('view'),
  eventPage('mobileview', true),
  eventPage('mobileview/:tab', true),
  {
    ...eventPage('invite'),
    // Stands after the spread, so it replaces the event view's component while the route's other
    // settings remain.
    loadComponent: () => import('./view/invite-members.component.ts').then((file) => file.EventsInviteMembersComponent),
  },
] satisfies Routes;
