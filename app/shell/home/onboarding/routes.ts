import type { Routes } from '@angular/router';

/** What visitors see of the app before they sign in. */
const routes: Routes = [
  {
    path: 'onboarding',
    loadComponent: () => import('./onboarding.component.ts').then((file) => file.OnboardingComponent),
  },
];
export default routes;
