import type { Routes } from '@angular/router';
import { settingsRoute } from '../../../framework/settings/settings.ts';
import { configHighlights } from './config-highlights.ts';
import { emailSettings } from './email-settings.ts';
import { generalSettings } from './general-settings.ts';
import { splashSettings } from './splash-settings.ts';
import { sponsorSettings } from './sponsor-settings.ts';

const routes: Routes = [
  settingsRoute(generalSettings),
  settingsRoute(configHighlights),
  settingsRoute(sponsorSettings),
  settingsRoute(emailSettings),
  settingsRoute(splashSettings),
  { path: 'splashscreensettings', pathMatch: 'full', redirectTo: splashSettings.base },
];
export default routes;
