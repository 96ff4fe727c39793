import type { Routes } from '@angular/router';
import { pageRoute } from '../../framework/kinds/record-routes.ts';
import { liveEvents, liveEventsOnSale } from './live-events.ts';

export default [liveEvents, liveEventsOnSale].map((kind) => {
  const route = pageRoute(kind, 'list');
  return {
    ...route,
    data: { ...route.data, object_type: kind.page },
    loadComponent: () => import('./live-events-list.component.ts').then((file) => file.LiveEventsListComponent),
  };
}) satisfies Routes;
