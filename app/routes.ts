import type { Routes } from '@angular/router';
import { area } from './core/navigation/area-route.ts';
import { signedIn } from './shell/layout/signed-in.ts';

/** One line for each area; its pages are in the area's own routes. */
export const routes: Routes = [
  area(['', 'callback', 'demoenterprises', 'driverules', 'enterpriseregister', 'forgotpassword', 'industries', 'login', 'register', 'registration', 'reset-storage', 'resetpassword'], () => import('./shell/routes.ts')),
  area(['onboarding'], () => import('./home/onboarding/routes.ts')),
  {
    path: '',
    canActivate: [signedIn],
    loadComponent: () => import('./shell/layout/main-layout.component.ts').then((file) => file.MainLayoutComponent),
    children: [
      area(['admin/lookupcodes', 'admin/lookuptypes', 'admin/languagetranslations', 'configoptions/cachesettings'], () => import('./config/routes.ts')),
      area(['changealias', 'changepassword'], () => import('./shell/account/routes.ts')),
      area(['enterprises'], () => import('./tenants/routes.ts')),
      area(['globalsearch', 'home', 'onboardingui'], () => import('./home/routes.ts')),
      area(['contentpages'], () => import('./media/routes.ts')),
      area(['configoptions/financesettings'], () => import('./finance/routes.ts')),
      // The standard home is the feed of posts; until there is one, its address leads to the enterprise's home page.
      { path: 'posts/posts/list', redirectTo: 'home/home' },
      { path: '**', loadComponent: () => import('./shell/layout/missing-page.component.ts').then((file) => file.MissingPageComponent) },
    ],
  },
];
