import type { Routes } from '@angular/router';

export default [
  { path: 'liveboards/:name', redirectTo: 'home' },
  { path: 'selvano/tournamentevents/:parentId/:name/ioteventslumora-list', redirectTo: 'home' },
  { path: 'events/liveevents/:eventId/screen', redirectTo: 'home' },
] satisfies Routes;
