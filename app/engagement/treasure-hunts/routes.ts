import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { recordRoutes } from '../../framework/kinds/record-routes.ts';
import { treasureHuntClues } from './treasure-hunt-clues.ts';
import { treasureHunts } from './treasure-hunts.ts';

const routes: Routes = [
  ...recordRoutes(treasureHunts),
  ...recordRoutes(treasureHuntClues),
  {
    path: 'treasurehunts/treasurehuntplay',
    canActivate: [needsRight('TREASURE_HUNTS', 'VIEW')],
    loadComponent: () => import('./treasure-hunt-play.component.ts').then((file) => file.TreasureHuntPlayComponent),
  },
];
export default routes;
