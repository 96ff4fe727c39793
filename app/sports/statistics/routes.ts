import type { Routes } from '@angular/router';
import { SPORT_FIGURES, statsPageOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';

const entryPages = [...SPORT_FIGURES.map(({ entryPage }) => entryPage), statsPageOf(undefined)];

export default [
  ...entryPages.map((address) => ({
    path: address.slice(1),
    canActivate: [needsRight('TOURNAMENT_EVENT_STATS', 'VIEW')],
    loadComponent: () => import('./stats-entry.component.ts').then((file) => file.StatsEntryComponent),
  })),
  ...['list', 'coach/:athleteId'].map((end) => ({
    path: `goalsettings/goalsettings/${end}`,
    canActivate: [needsRight('GOAL_SETTINGS', 'VIEW')],
    loadComponent: () => import('./goal-settings.component.ts').then((file) => file.GoalSettingsComponent),
  })),
] satisfies Routes;
