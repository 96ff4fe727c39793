/*
 * Guards the share card's path with a VIEW right and loads its component only when opened.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';

export default [
  {
    path: 'sharecard',
    canActivate: [needsRight('LUMORA', 'VIEW')],
    loadComponent: () => import('./share-card.component.ts').then((file) => file.ShareCardComponent),
  },
] satisfies Routes;
