import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

const routes: Routes = [
  {
    path: 'learnmore/learnmore/list',
    data: { title: 'trip planner', pageName: 'LEARNMORE' },
    canActivate: [needsRight('LEARNMORE')],
    loadComponent: () => import('./learn-more-list.component.ts').then((file) => file.LearnMoreListComponent),
  },
  ...['learnmore', 'learnmore/learnmore'].map((path) => ({
    path,
    pathMatch: 'full' as const,
    redirectTo: 'learnmore/learnmore/list',
  })),
];
export default routes;
