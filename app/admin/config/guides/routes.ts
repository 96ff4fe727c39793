/*
 * Joins the routes of onboarding screens and tutorials, and adds a page that plays one tutorial.
 * That page is loaded on demand and has its own check of the TUTORIALS right.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { onboardingScreens } from './onboarding-screens.ts';
import { tutorials } from './tutorials.ts';

const routes: Routes = [
  ...recordRoutes(onboardingScreens),
  ...recordRoutes(tutorials),
  {
    path: 'tutorials/:id/play',
    canActivate: [needsRight('TUTORIALS')],
    loadComponent: () => import('./tutorials-play.component.ts').then((file) => file.TutorialsPlayComponent),
  },
];
export default routes;
