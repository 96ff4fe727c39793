/*
 * Puts together the routes of the catalogue pages. The application manager's path appears twice,
 * and the router takes the first match: outside the platform that is the notice, otherwise
 * canMatch fails and the real pages follow. The notice must therefore stay before them.
 */
import { isPlatformRole } from '../../../../domain/admin/users/roles.ts';
import { session } from '../../../core/session/session.ts';
import { recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { isPlatformSelected } from '../enterprise-switches.ts';
import { applicationManager } from './application-manager.ts';
import { attributeDefinitions } from './attribute-definitions.ts';
import { listViews } from './list-views.ts';
import { menuManager } from './menu-manager.ts';
import { moduleManager } from './module-manager.ts';

/**
 * Needs both a platform role and the platform as the selected enterprise.
 */
const atPlatform = () => isPlatformRole(session.role) && isPlatformSelected();

export default [
  ...recordRoutes(menuManager),
  ...recordRoutes(moduleManager),
  ...recordRoutes(listViews),
  ...recordRoutes(attributeDefinitions),
  {
    path: applicationManager.base.slice(1),
    canMatch: [() => !atPlatform()],
    loadComponent: () => import('./not-authorised.component.ts').then((file) => file.NotAuthorisedComponent),
  },
  ...recordRoutes(applicationManager),
];
