/*
 * Builds the routes of the notifications from their `kind`, and adds a redirect to the list and
 * the settings page behind its own right.
 */
import type { Routes } from '@angular/router';
import { needsRight } from '../framework/kinds/may-open.ts';
import { recordRoutes } from '../framework/kinds/record-routes.ts';
import { notifications } from './notifications.ts';

export default [
  ...recordRoutes(notifications),
  { path: 'notifications', pathMatch: 'full', redirectTo: 'notifications/notifications/list' },
  {
    path: 'configoptions/notificationsettings',
    canActivate: [needsRight('NOTIFICATION_SETTINGS', 'VIEW')],
    // The component is imported when its route is opened, not along with these routes.
    loadComponent: () =>
      import('./notification-settings.component.ts').then((file) => file.NotificationSettingsComponent),
  },
] satisfies Routes;
