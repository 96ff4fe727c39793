/*
 * Builds the route list for the sponsor pages: a redirect to the sponsors' list, the routes that
 * recordRoutes derives from each kind, and three that open the placement grid. The redirect
 * matches in full, so it takes only the bare 'sponsorfeatures' path and lets longer ones reach the
 * routes after it.
 */
import type { Route } from '@angular/router';
import type { RightsField } from '../../../domain/constants/rights.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { campaignConfigurations, CONFIGURATIONS } from './campaign-configurations.ts';
import { sponsorBanners } from './sponsor-banners.ts';
import { sponsorBills, sponsorContracts } from './sponsor-billing.ts';
import { sponsorCampaigns } from './sponsor-campaigns.ts';
import { sponsors } from './sponsors.ts';

/**
 * Dropping the first character takes off the leading slash, which an Angular route path may not
 * have. The mode doubles as the name of the right: 'edit' asks for EDIT on SPONSOR_CAMPAIGNS.
 */
const byCampaign = (path: string, mode: Mode): Route => ({
  path: `${CONFIGURATIONS.slice(1)}/${path}`,
  data: { kind: campaignConfigurations, mode },
  canActivate: [needsRight('SPONSOR_CAMPAIGNS', mode.toUpperCase() as RightsField)],
  loadComponent: () => import('./placement-grid.component.ts').then((file) => file.PlacementGridComponent),
});

export default [
  { path: 'sponsorfeatures', pathMatch: 'full' as const, redirectTo: sponsors.base },
  ...recordRoutes(sponsors),
  ...recordRoutes(sponsorContracts),
  ...recordRoutes(sponsorBills),
  ...recordRoutes(sponsorBanners),
  ...recordRoutes(sponsorCampaigns),
  ...recordRoutes(campaignConfigurations),
  byCampaign('create', 'create'),
  byCampaign(':id/viewbycampaign', 'view'),
  byCampaign(':id/edit', 'edit'),
];
