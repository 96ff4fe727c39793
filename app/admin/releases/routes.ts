import type { Route, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { releaseNotes } from './release-notes.ts';

const list = (path: string): Route => ({
  path,
  canActivate: [needsRight('RELEASE_NOTES', 'VIEW')],
  loadComponent: () => import('./release-notes-list.component.ts').then((file) => file.ReleaseNotesListComponent),
});

export default [
  { path: 'releasenotes', pathMatch: 'full', redirectTo: '/releasenotes/list' },
  list('releasenotes/list'),
  ...recordRoutes(releaseNotes),
  // The same pages in the profile menu's own area.
  { path: 'aboutus', pathMatch: 'full', redirectTo: '/aboutus/releasenotes' },
  list('aboutus/releasenotes'),
  pageRoute(releaseNotes, 'create', 'aboutus/releasenote-create'),
  pageRoute(releaseNotes, 'edit', 'aboutus/:id/releasenote-edit'),
  { path: 'subscribed-enterprises', pathMatch: 'full', redirectTo: '/enterprises/schools' },
  {
    path: 'appreleaseversion',
    loadComponent: () => import('./app-release-version.component.ts').then((file) => file.AppReleaseVersionComponent),
  },
] satisfies Routes;
