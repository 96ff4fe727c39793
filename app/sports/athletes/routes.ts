import { inject } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { Sportsperson } from '../../../domain/sports/athletes/sportsperson.ts';
import { RequestNames } from '../../admin/index.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute } from '../../framework/kinds/record-routes.ts';
import { athletes, coaches, withoutUserNames } from './sportspeople-lists.ts';

const resolve = { names: () => inject(RequestNames).load() };
const canMatch = [() => inject(RightsService).can('USERS', 'VIEW')];

const lists = (kind: Kind<Sportsperson>): Routes =>
  [`${kind.base}/list`, `${kind.base}/list/:groupId`].flatMap((path) => [
    { ...pageRoute(kind, 'list', path), resolve, canMatch },
    { ...pageRoute(withoutUserNames(kind), 'list', path), resolve },
  ]);

/** They mark the menu entry of their list. */
const views = (page: PageKind, paths: readonly string[], loadComponent: Route['loadComponent']): Routes =>
  paths.map((path) => ({ path, loadComponent, canActivate: [needsRight(page, 'VIEW')], data: { kind: { page } } }));

export default [
  ...lists(athletes),
  ...lists(coaches),
  ...views('ATHLETES', ['playerview/view/:id/:sportName', 'omberlay/omberlay/player-view/:id'], () =>
    import('./athlete-view.component.ts').then((file) => file.AthleteViewComponent),
  ),
  ...views('COACHES', ['coachview/view/:id/:sportName'], () =>
    import('./coach-view.component.ts').then((file) => file.CoachViewComponent),
  ),
  ...views('TEAM', ['teamview/view/:id/:sportName', 'omberlay/omberlay/team-view/:id'], () =>
    import('./team-view.component.ts').then((file) => file.TeamViewComponent),
  ),
] satisfies Routes;
