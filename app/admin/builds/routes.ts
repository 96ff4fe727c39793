import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { buildRequests } from './build-requests.ts';

// A request can't be changed, so the phone's Edit shows it.
export default [...recordRoutes(buildRequests), pageRoute(buildRequests, 'view', `${buildRequests.base}/:id/edit`)];
