import type { Route, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { digitalAssets } from './digital-assets.ts';

const canActivate = [needsRight('DIGITAL_ASEETS', 'VIEW')];

const assetPage = (path: string, isMobileView = false): Route => ({
  path,
  canActivate,
  data: { isMobileView },
  loadComponent: () => import('./view/asset-view.component.ts').then((file) => file.DigitalAssetViewComponent),
});

const routes: Routes = [
  { path: 'digitalassets', pathMatch: 'full', redirectTo: 'digitalassets/home' },
  {
    path: 'digitalassets/home',
    canActivate,
    loadComponent: () => import('./assets-home.component.ts').then((file) => file.DigitalAssetsHomeComponent),
  },
  {
    path: 'digitalassets/digitalassetviewall',
    canActivate,
    data: { keep: true },
    loadComponent: () => import('./assets-all.component.ts').then((file) => file.DigitalAssetsAllComponent),
  },
  ...recordRoutes(digitalAssets),
  pageRoute(digitalAssets, 'list', 'digitalassets/digitalassets/:name/list'),
  pageRoute(digitalAssets, 'edit', 'digitalassets/:id/:name/digitalassets-edit'),
  assetPage('digitalassets/digitalassets/:id/view', true),
  assetPage('digitalassets/:id/:name/digitalasset-view'),
  assetPage('digitalassets/:id/:name/digitalasset-view/:opening'),
];
export default routes;
