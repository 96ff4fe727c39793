import type { Routes } from '@angular/router';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { spotlightConfigurations } from './spotlight-configurations.ts';
import { spotlights } from './spotlights.ts';

const routes: Routes = [...recordRoutes(spotlights), ...recordRoutes(spotlightConfigurations)];
export default routes;
