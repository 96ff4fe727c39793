/*
 * Lists the routes for people's own profile, fans, stars and star profiles, joining hand-written
 * ones with those that `recordRoutes` derives from a kind. The hand-written ones load their
 * component on demand and ask for a right through `needsRight`.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { myProfile } from './own/my-profile.ts';
import { starProfiles } from './stars/star-profiles.ts';
import { stars } from './stars/stars.ts';

export default [
  {
    path: 'myprofile/:id/view',
    data: { keep: true },
    canActivate: [needsRight('MY_PROFILE', 'VIEW')],
    // Stands before `recordRoutes(myProfile)`, whose kind names this same path as its list: the
    // router takes the first match.
    loadComponent: () => import('./own/my-profile-view.component.ts').then((file) => file.MyProfileViewComponent),
  },
  ...recordRoutes(myProfile),
  {
    path: 'fans/fans/fan-view/:id',
    canActivate: [needsRight('FANS', 'VIEW')],
    loadComponent: () => import('./fans/fans.component.ts').then((file) => file.FansComponent),
  },
  {
    path: 'fans/fans/following',
    canActivate: [needsRight('FANS', 'VIEW')],
    loadComponent: () =>
      import('./fans/fan-following-list.component.ts').then((file) => file.FanFollowingListComponent),
  },
  ...recordRoutes(stars),
  ...recordRoutes(starProfiles),
] satisfies Routes;
