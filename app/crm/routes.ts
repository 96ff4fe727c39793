import { recordRoutes } from '../framework/kinds/record-routes.ts';
import { clientBills, clientContracts } from './clients/client-billing.ts';
import { clients } from './clients/clients.ts';

export default [...recordRoutes(clients), ...recordRoutes(clientContracts), ...recordRoutes(clientBills)];
