import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { settingsRoute } from '../../framework/settings/settings.ts';
import { beacons } from './beacons.ts';
import { kiosks, kiosksOfEnterprise } from './kiosks.ts';
import { pluginSettings } from './plugin-settings.ts';

const routes: Routes = [
  ...recordRoutes(beacons),
  ...(['list', 'create'] as const).map((mode) => pageRoute(kiosksOfEnterprise, mode)),
  ...(['list', 'edit', 'view', 'status'] as const).map((mode) => pageRoute(kiosks, mode)),
  { path: 'configoptions/tavrinpluginsettings', pathMatch: 'full', redirectTo: pluginSettings.base },
  settingsRoute(pluginSettings),
];
export default routes;
